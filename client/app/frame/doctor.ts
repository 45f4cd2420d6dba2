import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Holds the address "doctor" free. */
@Component({
  selector: 'doctor',
  template: 'doctor view ...',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorComponent {}
