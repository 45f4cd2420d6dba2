import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { OPERATOR, publicSettings, SUPPORT_EMAIL, SUPPORT_PHONE } from '@model/deployment';

/** To whom the money goes, and by whose hands. */
@Component({
  selector: 'merchant-notice',
  template: `
    <p>
      <i class="lock icon" aria-hidden="true"></i>
      {{ 'Plata se face în siguranță către' | i18n }} <b>{{ company.name }}</b> {{ 'prin' | i18n }}
      @if (cardProcessorUrl) {
        <a systemBrowser target="_blank" rel="noopener" [href]="cardProcessorUrl">Netopia Payments</a>
      } @else {
        Netopia Payments
      }
    </p>
    <p>
      {{ 'Produs' | i18n }}: Kelvora · {{ 'Adresă' | i18n }}: {{ company.address }} · {{ 'E-mail' | i18n }}:
      <a href="mailto:{{ email }}">{{ email }}</a> · {{ 'Telefon' | i18n }}:
      <a href="tel:{{ phone }}">{{ phone }}</a>
    </p>
  `,
  styles: `
    :host {
      display: block;
      margin-top: 0.5rem;
      padding-top: 1rem;
      border-top: 1px solid var(--line);
      color: var(--muted);
      font-size: var(--text-small);
    }
    p {
      margin: 0 0 0.25rem;
    }
  `,
  imports: [TranslatePipe, SystemBrowserDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MerchantNotice {
  protected readonly company = OPERATOR;
  protected readonly cardProcessorUrl = publicSettings.cardProcessorUrl;
  protected readonly email = SUPPORT_EMAIL;
  protected readonly phone = SUPPORT_PHONE;
}
