/*
 * Displays one invoice through its external template. `invoiceLines` derives the lines from the
 * bound invoice, and they are recalculated only when the parent binds another invoice object;
 * changing the same object in place does not refresh them.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';
import { OPERATOR } from '@model/deployment';
import type { Invoice } from '@model/records/invoice';
import { invoiceLines } from '@model/rules/invoice-lines';

@Component({
  selector: 'invoice-sheet',
  templateUrl: './invoice-sheet.html',
  styleUrl: './invoice-sheet.css',
  imports: [MailLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InvoiceSheet {
  readonly invoice = input.required<Invoice>();

  protected readonly lines = computed(() => invoiceLines(this.invoice()));
  protected readonly operator = OPERATOR;
}
