/*
 * Renders an address as a `mailto:` link, using the support address if the parent passes none.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SUPPORT_EMAIL } from '@model/deployment';

@Component({
  selector: 'mail-link',
  template: '<a href="mailto:{{ to() }}">{{ to() }}</a>',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MailLink {
  readonly to = input(SUPPORT_EMAIL);
}
