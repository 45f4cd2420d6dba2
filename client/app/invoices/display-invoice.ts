/*
 * Shows the invoices of one question in a modal, each with its sheet and a download link. A caller
 * starts it with `open`, which stores the question and marks the modal as opening. The stored id
 * feeds both the subscription and the live query, and an effect shows the modal once the
 * subscription is ready.
 */
import { ChangeDetectionStrategy, Component, effect, signal, untracked, viewChild } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { Invoices } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { absoluteUrl } from '@model/deployment';
import type { Invoice } from '@model/records/invoice';
import { InvoiceSheet } from './invoice-sheet';

/**
 * Since the modal is shown only after the subscription is ready, an empty list means that there is
 * no invoice, not that it is still loading, and the error text can appear at once. A question can
 * have several invoices: one with a negative price is labelled as a refund, and each button after
 * the first gets the `basic` style. In print, each sheet after the first starts on a new page.
 */
@Component({
  selector: 'invoice-display',
  template: `
    <kv-modal class="small" [label]="'FACTURA' | i18n">
      <modal-content>
        @for (invoice of invoices(); track invoice._id) {
          <invoice-sheet [invoice]="invoice" />
        } @empty {
          <h2>
            {{
              'Factura nu a fost generată din cauza unei probleme tehnice. Te rugăm să contactezi echipa Kelvora pentru a remedia problema'
                | i18n
            }}:
            <mail-link />
          </h2>
        }
        <p class="note">
          {{
            'Factura circulă fără semnătură și ștampilă cf. art.V, alin (2) din Ordonanța nr.17/2015 si art. 319 alin (29) din Legea nr. 227/2015 privind Codul fiscal'
              | i18n
          }}.
        </p>
      </modal-content>
      <modal-actions>
        @for (invoice of invoices(); track invoice._id) {
          <a
            systemBrowser
            class="ui primary button"
            [class.basic]="!$first"
            download="kelvora.pdf"
            [href]="addressOf(invoice)"
          >
            <i class="download icon" aria-hidden="true"></i>
            {{ 'Descarcă factura' | i18n }} {{ invoice.price! < 0 ? ('pentru returnare' | i18n) : '' }}
          </a>
        }
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    .note {
      margin-top: 1.5rem;
      color: var(--muted);
      font-size: var(--text-small);
      text-align: center;
    }
    invoice-sheet + invoice-sheet {
      margin-top: 1.5rem;
      padding-top: 1.5rem;
      border-top: 1px solid var(--line);
      break-before: page;
    }
  `,
  imports: [MailLink, TranslatePipe, InvoiceSheet, SystemBrowserDirective, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DisplayInvoiceComponent {
  /**
   * A required view query throws if it is read before the view exists. The effect below reads it
   * only after `open` has been called.
   */
  readonly invoiceModal = viewChild.required(KvModalComponent);

  private readonly questionId = signal<string | undefined>(undefined);
  /**
   * True from `open` until the modal is shown, so it stands for one pending request and not for a
   * visible modal.
   */
  private readonly isOpening = signal(false);
  private readonly subscription = subscribeTo('invoice', () => [this.questionId()]);
  /**
   * The filter keeps the list to the current question even if the collection also holds invoices
   * of others, and the list follows when the id changes.
   */
  protected readonly invoices = liveQuery(Invoices, ({ question }) => question === this.questionId());

  constructor() {
    effect(() => {
      // While nothing is opening, the first test ends the effect without reading `ready`, so
      // `isOpening` is its only dependency. Once that is true, `ready` is tracked as well, and the
      // effect runs again when the data arrives.
      if (!this.isOpening() || !this.subscription.ready()) return;
      // Signals that `show` may read must not become dependencies of this effect, or their changes
      // would run it again.
      untracked(() => {
        // Clearing the request first means that a later change of `ready` cannot bring back a
        // modal that the user has closed.
        this.isOpening.set(false);
        this.invoiceModal().show({ allowMultiple: true });
      });
    });
  }

  /**
   * Returns at once; the modal follows when the invoices are ready. Opening the same question
   * twice leaves the id unchanged, but the flag turns true again, and that is what makes the
   * effect show the modal a second time.
   */
  open(questionId: string): void {
    this.questionId.set(questionId);
    this.isOpening.set(true);
  }

  protected addressOf({ _id, owner }: Invoice): string {
    return absoluteUrl(`invoice/${_id}?token=${owner}`);
  }
}
