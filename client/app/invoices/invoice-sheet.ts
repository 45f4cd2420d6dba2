import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { OPERATOR, SUPPORT_EMAIL } from '@model/deployment';
import type { Invoice } from '@model/records/invoice';
import { invoiceLines } from '@model/rules/invoice-lines';

/** One invoice as it is printed. Phones show its lines as pairs. */
@Component({
  selector: 'invoice-sheet',
  templateUrl: './invoice-sheet.html',
  styleUrl: './invoice-sheet.css',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InvoiceSheet {
  readonly invoice = input.required<Invoice>();

  protected readonly lines = computed(() => invoiceLines(this.invoice()));
  protected readonly operator = OPERATOR;
  protected readonly supportEmail = SUPPORT_EMAIL;
}
