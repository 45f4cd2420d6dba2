import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SUPPORT_EMAIL } from '@model/deployment';

/** An address of the platform's that people can write to: that of the support, unless another one is given. */
@Component({
  selector: 'mail-link',
  template: '<a href="mailto:{{ to() }}">{{ to() }}</a>',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MailLink {
  readonly to = input(SUPPORT_EMAIL);
}
