/*
 * Tells the patient which company receives the card payment and how to contact it. The company and
 * phone come from the deployment settings, are read once when the component is created, and don't
 * change while it is visible.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';
import { OPERATOR, publicSettings, SUPPORT_PHONE } from '@model/deployment';

@Component({
  selector: 'merchant-notice',
  template: `
    <p>
      <i class="lock icon" aria-hidden="true"></i>
      {{ 'Plata se face în siguranță către' | i18n }} {{ company.name }} via
      @if (cardProcessorUrl) {
        <a target="_blank" rel="noopener" [href]="cardProcessorUrl">Netopia Payments</a>
      } @else {
        Netopia Payments
      }
    </p>
    <dl>
      <dt>{{ 'Firmă' | i18n }}:</dt>
      <dd>{{ company.name }}</dd>
      <dt>{{ 'Produs' | i18n }}:</dt>
      <dd>Kelvora</dd>
      <dt>{{ 'Adresă' | i18n }}:</dt>
      <dd>{{ company.address }}</dd>
      <dt>{{ 'E-mail' | i18n }}:</dt>
      <dd><mail-link /></dd>
      <dt>{{ 'Telefon' | i18n }}:</dt>
      <dd>
        <a href="tel:{{ phone }}">{{ phone }}</a>
      </dd>
    </dl>
    <img src="assets/mp_logo.jpg" alt="Netopia Payments" loading="lazy" />
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.5rem;
      color: var(--muted);
      font-size: var(--text-small);
    }
    p,
    dd {
      margin: 0;
    }
    dl {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: 0.25rem 0.75rem;
      margin: 0;
    }
    dt {
      font-weight: 600;
    }
    dd {
      overflow-wrap: anywhere;
    }
    img {
      max-width: 100%;
      height: 60px;
      object-fit: contain;
      object-position: left;
    }
  `,
  imports: [MailLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MerchantNotice {
  /**
   * Supplies both the payee in the first sentence and the name and address in the list, so the two
   * can't differ.
   */
  protected readonly company = OPERATOR;
  /**
   * If this is empty, the template shows the processor's name as plain text instead of a link.
   */
  protected readonly cardProcessorUrl = publicSettings.cardProcessorUrl;
  /**
   * The same string is displayed and placed after `tel:`, so its format must suit both.
   */
  protected readonly phone = SUPPORT_PHONE;
}
