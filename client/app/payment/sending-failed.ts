import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { SUPPORT_EMAIL } from '@model/deployment';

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
        <a href="mailto:{{ supportEmail }}">{{ supportEmail }}</a>.
      </p>
    </div>
  `,
  styles: `
    .message {
      margin: 0;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SendingFailed {
  protected readonly supportEmail = SUPPORT_EMAIL;
}
