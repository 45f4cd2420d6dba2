/*
 * Renders one fixed heading in a container, without inputs, state or logic.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';

@Component({
  selector: 'doctor',
  template: '<div class="ui container"><h1>doctor view ...</h1></div>',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorComponent {}
