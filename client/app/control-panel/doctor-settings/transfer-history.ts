/*
 * Adapts the FeeTransfers component to the control panel with its own template, its own styles and
 * another way to open an invoice. The base class supplies the doctor's id and the viewer; the
 * override works out the file's address, name and type and passes them to that viewer.
 */
import { DatePipe, DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FeeTransfers } from '@app/doctor-account/fee-transfers';
import { BusyDirective } from '@app/kit/busy';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import type { FeeTransfer } from '@model/records/doctor-profile';
import { invoiceSource, isPdf, staffCopyOf } from '@model/rules/doctor-files';
import { RowLabelComponent } from '../shared/row-label';

@Component({
  selector: 'transfer-history',
  templateUrl: './transfer-history.html',
  styles: `
    table {
      margin-top: 2rem;
    }
    td {
      vertical-align: top;
    }
    td > * {
      margin: 0 0.35rem 0.35rem 0;
    }
    td:first-child > div {
      white-space: nowrap;
    }
    .none {
      color: var(--muted);
      font-size: var(--text-title);
      text-align: center;
    }
    @media (max-width: 767px) {
      thead {
        position: absolute;
        clip-path: inset(50%);
      }
      td::before {
        content: attr(data-name);
        display: block;
        color: var(--muted);
        font-size: var(--text-small);
        font-weight: normal;
      }
    }
  `,
  imports: [BusyDirective, DatePipe, DecimalPipe, FileDialog, RowLabelComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TransferHistory extends FeeTransfers {
  /**
   * A template can reach only members of its component, so the imported function is made one.
   */
  protected readonly isPdf = isPdf;

  /**
   * Needs a transfer with invoiceData and a doctor's id that is set. The exclamation marks only
   * satisfy the compiler and check nothing at run time: without invoiceData, reading fileType
   * throws.
   */
  protected override viewFile({ invoiceData }: FeeTransfer): void {
    // The word 'factura' serves twice, as the viewer's title and as a part from which the file
    // name is made.
    const [doctorId, title] = [this.doctorId()!, 'factura'];
    const type = invoiceData!.fileType;
    this.viewer().open({
      title,
      address: invoiceSource(doctorId, invoiceData!),
      fileName: staffCopyOf(doctorId, title, type),
      type,
    });
  }
}
