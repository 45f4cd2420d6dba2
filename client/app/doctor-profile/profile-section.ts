import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A box of the page: its heading, with the links that stand beside it, and what belongs under it. */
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
  /** Translated already. */
  readonly heading = input.required<string>();
}
