/*
 * Lists a doctor's fee transfers and lets invoices be uploaded and viewed. It serves both the
 * doctor and an administrator: doctorId, if set, decides whose invoice is sent or opened, and
 * otherwise the signed-in user is meant. The contract type of each transfer decides which columns
 * and buttons make sense.
 */
import { DatePipe, DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, viewChild } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { EmptyState } from '@app/kit/empty-state';
import { Toasts } from '@app/kit/toast/toasts';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import { dataFileChoice } from '@app/services/uploads/data-files';
import { userAction } from '@app/services/user-action';
import type { FeeTransfer } from '@model/records/doctor-profile';
import { invoiceSource } from '@model/rules/doctor-files';
import { savedAs } from '@model/rules/file-types';
import { getNetAmountVal } from '@model/rules/prices';
import { ContractType } from '@model/tables/contracts';
import { DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE } from '@model/tables/prices';
import { acceptedInvoices } from '@app/services/uploads/accepted-papers';

const isByPrivatePerson = ({ contractType }: FeeTransfer) => contractType === ContractType.PERSOANA_FIZICA;

@Component({
  selector: 'fee-transfers',
  templateUrl: './fee-transfers.html',
  styleUrl: './fee-transfers.css',
  imports: [BusyDirective, DatePipe, DecimalPipe, EmptyState, FileDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeeTransfers {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly readFile = dataFileChoice(acceptedInvoices);
  private readonly toasts = inject(Toasts);
  protected readonly viewer = viewChild.required(FileDialog);

  readonly transfers = input.required<readonly FeeTransfer[]>();
  /** Set only if an administrator views a doctor's withdrawals. */
  readonly doctorId = input<string>();

  protected readonly TAX_PERCENTAGE = DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE;
  /**
   * Both columns appear for a mixed list: one transfer as a private person and one as a company
   * make this true and showInvoiceCol true as well. An empty list shows neither, as some() is then
   * false and every() true.
   */
  protected readonly showNetAmountCol = computed(() => this.transfers().some(isByPrivatePerson));
  protected readonly showInvoiceCol = computed(() => !this.transfers().every(isByPrivatePerson));
  protected readonly getNetAmountVal = getNetAmountVal;

  protected readonly updateInvoiceMethod = userAction(async (chooser: HTMLInputElement) => {
    const file = await this.readFile(chooser);
    // No file was chosen, so nothing is sent and no success is reported.
    if (!file) return;
    const doctorId = this.doctorId();
    const invoice = { type: file.type, src: file.src };
    // Leaves the argument out for doctors instead of passing undefined, so the method gets a
    // doctor's id only from an administrator's view.
    await this.connection.call('uploadInvoice', invoice, ...(doctorId ? [doctorId] : []));
    this.toasts.success('Documentul a fost actualizat cu success.');
  }, 'Factura nu a putut fi încărcată.');

  /**
   * Guards viewFile(), which relies on invoiceData being present.
   */
  protected isViewable(transfer: FeeTransfer): boolean {
    return !isByPrivatePerson(transfer) && !!transfer.invoiceData?.fileId;
  }

  protected viewFile({ invoiceData }: FeeTransfer): void {
    const { fileId, fileType } = invoiceData!;
    // The address needs the id of the invoice's owner, which for an administrator isn't the
    // signed-in user.
    this.viewer().open({
      title: 'Factura',
      address: invoiceSource(this.doctorId() ?? this.accounts.userId()!, invoiceData!),
      fileName: savedAs(`factura-${fileId}`, fileType),
      type: fileType,
    });
  }
}
