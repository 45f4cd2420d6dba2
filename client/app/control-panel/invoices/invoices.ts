import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Invoices } from '@app/data/collections';
import { privateFile } from '@app/data/private-files';
import { recordsPage } from '@app/data/records-page';
import { DisplayInvoiceComponent } from '@app/invoices/display-invoice';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { valueOf } from '@app/kit/form/form-value';
import { IconButton } from '@app/kit/icon-button';
import { longList } from '@app/kit/long-list';
import { NearEndDirective } from '@app/kit/near-end';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { HumanRelativeTimePipe } from '@app/pipes/human-relative-time.pipe';
import { isEqual } from '@model/ddp/ejson';
import { absoluteUrl } from '@model/deployment';
import type { Invoice } from '@model/records/invoice';
import { invoiceLines } from '@model/rules/invoice-lines';
import { invoicesOfPeriod } from '@model/rules/panel-lists';
import { newestFirst } from '@model/rules/list-order';
import { RowLabelComponent } from '../shared/row-label';

/** The patients' invoices, a page at a time or those of some days, and a period's invoices for the bookkeeper. */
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

  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly query = toSignal(this.route.queryParamMap, { requireSync: true });
  private readonly asked = (key: 'start' | 'end' | 'page') => this.query().get(key) ?? '';

  protected readonly range = new FormGroup({
    start: textControl(Validators.required, this.asked('start')),
    end: textControl(Validators.required, this.asked('end')),
  });
  private readonly days = valueOf(this.range);
  /** What the page box holds, until Enter. */
  protected readonly currentPage = signal(this.asked('page') || '1');

  /** A page, or the days of a period, as the address names them. */
  private readonly wanted = computed(
    () => {
      const [start, end] = [this.asked('start'), this.asked('end')];
      return start && end ? { start, end } : Math.max(parseInt(this.asked('page'), 10) || 1, 1);
    },
    { equal: isEqual },
  );
  protected readonly invoices = recordsPage({
    publication: 'invoices',
    args: () => [this.wanted()],
    records: Invoices,
    belongs: (invoice) => {
      const wanted = this.wanted();
      return typeof wanted === 'number' || invoicesOfPeriod(wanted)(invoice);
    },
    order: newestFirst,
  });
  protected readonly rows = longList(() => this.invoices() ?? []);

  protected filter(): void {
    if (this.range.valid) this.show(this.range.getRawValue());
  }

  protected goToPage(): void {
    const page = Math.trunc(Number(this.currentPage()));
    if (page > 0) this.show({ page });
  }

  private show(queryParams: Params): void {
    void this.router.navigate([], { relativeTo: this.route, queryParams });
  }

  protected readonly issuedOn = (invoice: Invoice) => invoiceLines(invoice).date;

  protected addressOf({ _id, owner }: Invoice): string {
    return privateFile(absoluteUrl(`invoice/${_id}?token=${owner}`));
  }

  protected exportAddress(format: 'xml' | 'pdf'): string {
    const { start, end } = this.days();
    const isXml = format === 'xml' ? '&xml=true' : '';
    return privateFile(absoluteUrl(`invoices?start=${start}&end=${end}&token=${this.userId()}${isXml}`));
  }
}
