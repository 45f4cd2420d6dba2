/*
 * Frames a block of a profile under a heading, placing projected `a.icon-link` elements inside the
 * heading and the remaining content below it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'profile-section',
  template: `
    <h2>{{ heading() }}<ng-content select="a.icon-link" /></h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      display: flex;
      align-items: center;
      margin: 0 0 0.6rem;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileSection {
  readonly heading = input.required<string>();
}
