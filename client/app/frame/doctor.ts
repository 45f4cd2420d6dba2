import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Placeholder for the route "doctor". */
@Component({
  selector: 'doctor',
  template: '<div class="ui container"><h1>doctor view ...</h1></div>',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorComponent {}
