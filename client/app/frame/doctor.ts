import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Holds the address "doctor" free. */
@Component({
  selector: 'doctor',
  template: '<h1>doctor view ...</h1>',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorComponent {}
