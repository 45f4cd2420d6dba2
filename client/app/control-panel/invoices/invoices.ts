/*
 * Lists invoices either by page or by period, and builds the addresses that open one invoice or
 * export a period. A single signal holds the current choice, a page number or a pair of dates, and
 * feeds both the server subscription and the local filter. Choosing a page therefore drops the
 * period, and the reverse.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { Invoices } from '@app/data/collections';
import { recordsPage } from '@app/data/records-page';
import { DisplayInvoiceComponent } from '@app/invoices/display-invoice';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { IconButton } from '@app/kit/icon-button';
import { infiniteList } from '@app/kit/infinite-list';
import { NearEndDirective } from '@app/kit/near-end';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { HumanRelativeTimePipe } from '@app/pipes/human-relative-time.pipe';
import { absoluteUrl } from '@model/deployment';
import type { Invoice } from '@model/records/invoice';
import { invoiceLines } from '@model/rules/invoice-lines';
import { invoicesOfPeriod } from '@model/rules/panel-lists';
import { newestFirst } from '@model/rules/sort-order';
import { RowLabelComponent } from '../shared/row-label';

@Component({
  selector: 'invoices',
  templateUrl: './invoices.html',
  styleUrl: './invoices.css',
  imports: [
    KvTooltipDirective,
    IconButton,
    DisplayInvoiceComponent,
    FormField,
    NearEndDirective,
    HumanRelativeTimePipe,
    ReactiveFormsModule,
    RowLabelComponent,
    SystemBrowserDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class InvoicesComponent {
  private readonly userId = inject(Accounts).userId;

  protected readonly range = new FormGroup({
    start: textControl(Validators.required),
    end: textControl(Validators.required),
  });
  private readonly days = formValue(this.range);
  /**
   * Kept as text, the way it is typed. Typing alone loads nothing: the list changes when
   * `goToPage` turns the text into a number.
   */
  protected readonly currentPage = signal('1');

  private readonly pageOrPeriod = signal<number | { start: string; end: string }>(1);
  protected readonly invoices = recordsPage({
    publication: 'invoices',
    // Reads the signal inside a function, so the arguments can follow a later change of page or
    // period.
    args: () => [this.pageOrPeriod()],
    records: Invoices,
    // An invoice doesn't tell which page it is on, so with a page number each record is accepted.
    // With a period, the dates sent to the server are also checked here against the record.
    belongs: (invoice) => {
      const wanted = this.pageOrPeriod();
      return typeof wanted === 'number' || invoicesOfPeriod(wanted)(invoice);
    },
    order: newestFirst,
  });
  /**
   * Until `invoices` has a value, the list is given an empty array.
   */
  protected readonly rows = infiniteList(() => this.invoices() ?? [], { atOnce: 1000 });

  protected filter(): void {
    // An incomplete period is ignored, and the list keeps its current page or period.
    if (this.range.valid) this.pageOrPeriod.set(this.range.getRawValue());
  }

  protected goToPage(): void {
    // For example, '2.7' becomes 2. An empty text becomes 0 and 'abc' becomes NaN, and neither
    // passes the check below, so the list stays as it is.
    const page = Math.trunc(Number(this.currentPage()));
    if (page > 0) this.pageOrPeriod.set(page);
  }

  protected readonly issuedOn = (invoice: Invoice) => invoiceLines(invoice).date;

  protected addressOf({ _id, owner }: Invoice): string {
    return absoluteUrl(`invoice/${_id}?token=${owner}`);
  }

  /**
   * Uses the dates from the form and not the period applied to the list, so the export can cover
   * other days than the rows on screen.
   */
  protected exportAddress(format: 'xml' | 'pdf'): string {
    const { start, end } = this.days();
    const isXml = format === 'xml' ? '&xml=true' : '';
    return absoluteUrl(`invoices?start=${start}&end=${end}&token=${this.userId()}${isXml}`);
  }
}
