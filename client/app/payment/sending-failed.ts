import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';

/** The platform has refused what the patient sent, for no reason that the patient could mend. */
@Component({
  selector: 'sending-failed',
  template: `
    <div class="ui error message" role="alert">
      <b>{{ 'Eroare' | i18n }}</b>
      <p>
        {{
          'Din păcate, a apărut o eroare. Te rugăm să încerci din nou, iar dacă eroarea persistă contactează-ne la'
            | i18n
        }}
        <mail-link />.
      </p>
    </div>
  `,
  styles: `
    .message {
      margin: 0;
    }
  `,
  imports: [MailLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SendingFailed {}
