/*
 * Renders the details a doctor copies onto an invoice: the operator's company data, the number of
 * answered questions and the sum in lei. The parent supplies the invoice data and, optionally, the
 * last fee transfer and the fees not yet transferred. The computed values follow those inputs, so
 * the text updates when the parent passes new ones. Separately, a single check at start-up reports
 * invoice data whose starting date is not a real `Date`; the panel is displayed either way.
 */
import { DecimalPipe, UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, OnInit } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { OPERATOR } from '@model/deployment';
import type { FeeTransfer, InvoiceData } from '@model/records/doctor-profile';
import { romanianCount } from '@model/rules/counting';

/** Shows what a doctor must write on the invoice for the fees. */
@Component({
  selector: 'invoice-details',
  template: `
    <div class="ui info message">
      <div class="header">Detalii facturare</div>
      <p>Trebuie ca aceste detalii să apară pe factură</p>
      <ul>
        <li>
          Client: <b>{{ operator.name | uppercase }}</b>
        </li>
        <li>
          CUI/CIF: <b>RO{{ operator.taxId }}</b>
        </li>
        <li>
          Registrul comerțului: <b>{{ operator.tradeRegister }}</b>
        </li>
        <li>
          Adresă: <b>{{ operator.address }}</b>
        </li>
        <li>
          Denumirea produselor sau serviciilor:
          <b>Servicii conform contractului. Răspunsuri la {{ questions() }} întrebări Kelvora.</b>
        </li>
        <li>
          Sumă: <b>{{ amount() | number: '1.0-0' }} lei</b>
        </li>
      </ul>
    </div>
  `,
  imports: [DecimalPipe, UpperCasePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InvoiceDetailsComponent implements OnInit {
  private readonly connection = inject(PlatformConnection);

  readonly invoiceData = input.required<InvoiceData>();
  readonly lastInvoice = input<FeeTransfer>();
  /** In lei. */
  readonly doctorNotTransferredFees = input<number>();

  protected readonly operator = OPERATOR;
  /**
   * A missing number of questions is counted as 0.
   */
  protected readonly questions = computed(() => romanianCount(this.invoiceData().numberOfQuestions ?? 0));
  /** The amount of the unpaid withdrawal, or else the fees that can be withdrawn. */
  protected readonly amount = computed(() => {
    const last = this.lastInvoice();
    // An uncommitted transfer of 500 gives 500, whatever the other fees are. If the transfer is
    // committed, missing or has an amount of 0, `||` moves on to `doctorNotTransferredFees`.
    return (!last?.committed && last?.amount) || this.doctorNotTransferredFees();
  });

  /**
   * Required inputs can't be read in the constructor, so the check waits for this hook. It runs
   * once per component, so invoice data bound later is not checked.
   */
  ngOnInit(): void {
    // Typed as `unknown` because the declared type says nothing about the runtime value. A date
    // that arrives as a string, for example, is reported with "type: string".
    const startingDate: unknown = this.invoiceData().startingDate;
    if (startingDate instanceof Date) return;
    const notice = [
      'Invoice startingDate is not a valid Date object',
      `startingDate: ${String(startingDate)}`,
      `type: ${typeof startingDate}`,
    ].join('\n');
    console.error(notice);
    void this.connection.call('logSlackMessage', notice, 'errors');
  }
}
