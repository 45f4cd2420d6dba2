import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A section with a heading. Projected `a.icon-link` elements appear beside the heading. */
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
  /** Expects a translated text. */
  readonly heading = input.required<string>();
}
