/*
 * Lets a doctor withdraw fees, with an invoice where the contract requires one. The doctor may
 * choose or remove a file, asks to withdraw, confirms, and cashOut() then reloads the sum and
 * checks it again before sending the request. The field agreed holds the sum the doctor has
 * accepted, so that a change in between stops the request instead of paying out an amount that
 * doesn't match the invoice.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { MethodResource, methodResource } from '@app/data/method-resource';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { InvoiceDetailsComponent } from '@app/invoices/invoice-details';
import { MailLink } from '@app/kit/mail-link';
import { BusyDirective } from '@app/kit/busy';
import { confirmation } from '@app/kit/modal/confirmation';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { DataFile, dataFileChoice } from '@app/services/uploads/data-files';
import { errorReasonToast, userAction } from '@app/services/user-action';
import { GENERAL_EMAIL } from '@model/deployment';
import { PlatformError } from '@model/ddp/messages';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { invoiceSource } from '@model/rules/doctor-files';
import { awaitsCall } from '@model/rules/documents';
import {
  activeContract,
  awaitedTransfer,
  invoiceIsRequired,
  leastWithdrawal,
  waitingInvoice,
  withdrawalObstacle,
} from '@model/rules/withdrawals';
import { acceptedInvoices } from '@app/services/uploads/accepted-papers';
import { paperDeletion } from './paper-deletion';

@Component({
  selector: 'fee-withdrawal',
  templateUrl: './fee-withdrawal.html',
  styles: `
    :host {
      display: block;
      margin-block: 1rem;
      overflow-wrap: anywhere;
    }
    .iban {
      display: inline-block;
      font-size: var(--text-normal);
    }
    .details-to-come {
      min-height: 16rem;
    }
    @media (max-width: 767px) {
      .details-to-come {
        min-height: 23.25rem;
      }
    }
    .invoice,
    .withdraw {
      display: flex;
      align-items: center;
      gap: 0.5rem;
    }
    .invoice > :first-child,
    .withdraw > .button {
      flex: 1;
    }
    .segment > p {
      margin-top: 0.75rem;
    }
    .withdraw {
      margin-top: 1rem;
    }
  `,
  imports: [MailLink, BusyDirective, InvoiceDetailsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeeWithdrawal {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly confirm = confirmation();
  private readonly connection = inject(PlatformConnection);
  private readonly readFile = dataFileChoice(acceptedInvoices);
  private readonly toasts = inject(Toasts);

  readonly profile = input.required<DoctorProfile>();
  /** The fees that aren't withdrawn yet, in whole lei. */
  readonly fees = input.required<MethodResource<number>>();

  protected readonly contactEmail = GENERAL_EMAIL;
  protected readonly contract = computed(() => activeContract(this.profile()));
  protected readonly invoiceIsRequired = computed(() => invoiceIsRequired(this.profile()));
  protected readonly awaitsCall = computed(() => awaitsCall(this.profile()));
  protected readonly lastInvoice = computed(() => this.profile().feeTransfers?.at(-1));
  /** Doctors who have become a company may still await fees that they requested without an invoice. */
  protected readonly awaitsFeesWithoutInvoice = computed(() => {
    // Looks for a missing file rather than at the contract, because the contract may have changed
    // since the request.
    const transfer = awaitedTransfer(this.profile());
    return !!transfer && !transfer.invoiceData?.fileId;
  });
  protected readonly invoiceData = methodResource('getDoctorNotTransferredData', () => [], {
    reloadOn: this.accounts.user,
  });
  /**
   * While the last transfer is uncommitted and has an amount and a starting date, its own stored
   * data is shown. Otherwise, also without earlier transfers, the data for the fees not yet
   * transferred is used.
   */
  protected readonly invoiced = computed(() => {
    const { committed, amount, invoiceData } = this.lastInvoice() ?? {};
    return !committed && amount && invoiceData?.startingDate ? invoiceData : this.invoiceData.value();
  });
  protected readonly isConfirming = signal(false);

  /**
   * Undefined means that the doctor has changed nothing, null that the file was removed.
   */
  private readonly chosen = signal<DataFile | null | undefined>(undefined);
  /** The chosen or stored invoice file. Null after the doctor has removed the file. */
  protected readonly invoice = computed((): (DataFile & { verified?: boolean }) | null | undefined => {
    const { invoiceData, verified } = waitingInvoice(this.profile()) ?? {};
    const stored = invoiceData && {
      name: 'Factură încărcată',
      type: invoiceData.fileType ?? '',
      src: invoiceSource(this.accounts.userId()!, invoiceData),
      verified,
    };
    // Compares with undefined instead of using ??, which would bring the stored invoice back after
    // its removal.
    return this.chosen() === undefined ? stored : this.chosen();
  });

  /**
   * An uncommitted last transfer locks the choice, unless the doctor has already replaced or
   * removed the file on this screen.
   */
  protected readonly canChoose = computed(
    () => !this.lastInvoice() || !!this.lastInvoice()!.committed || this.chosen() !== undefined,
  );

  /** The amount to withdraw, in lei. */
  private agreed?: number;

  constructor() {
    // Without a required invoice, agreed follows the fees. With one, it keeps the first sum that
    // isn't 0: if 500 lei were shown and a reload gives 650, agreed stays 500 and cashOut()
    // notices the difference.
    effect(() => {
      const fees = this.fees().value();
      if (!this.agreed || !this.invoiceIsRequired()) this.agreed = fees;
    });
  }

  protected readonly cashOut = userAction(async () => {
    // Read the sum before the reload, which can change it.
    const { agreed } = this;
    // Only an unknown sum ends here. A sum of 0 goes on to the check for obstacles.
    if (agreed === undefined) return this.reportUnknownFees();
    const fees = this.fees();
    this.isConfirming.set(false);
    await Promise.all([fees.reload(), this.invoiceData.reload()]);
    // Checked again with the reloaded fees, and before the comparison, so that a sum which has
    // become too low gets its own explanation.
    if (this.reportObstacle()) return;
    // Accepts the new sum for the next attempt but stops this one. With 500 agreed and 650 loaded,
    // the doctor is told about 650, and a repeat goes through if the sum is still 650.
    if (fees.value() !== agreed) {
      this.agreed = fees.value();
      throw new PlatformError(
        409,
        `Între timp, suma s-a schimbat: acum poți retrage ${fees.value()} lei. Verifică factura înainte să încerci din nou.`,
      );
    }
    // The defaults cover a missing or removed invoice. A newly chosen file has no verified flag
    // and so counts as unverified.
    const { type = '', src = '', verified = false } = this.invoice() ?? {};
    const invoiceData = this.invoiceData.value();
    await this.connection.call('cashOutDoctorFee', { type, src, verified, invoiceData });
    this.toasts.success(
      'Veți primi o notificare odată ce transferul va fi efectuat.',
      'Ați solicitat retragerea onorariilor',
    );
    // Reached only after success, so a failed request keeps the chosen file for another attempt.
    this.chosen.set(undefined);
  }, errorReasonToast('Eroare la solictarea onorarilor!'));

  protected async fileChange(chooser: HTMLInputElement): Promise<void> {
    const file = await this.readFile(chooser);
    if (!file) return;
    this.chosen.set(file);
    // The new invoice is taken to match the sum now on screen, so later changes are measured
    // against it.
    this.agreed = this.fees().value();
  }

  protected async deleteFile(): Promise<void> {
    // Changes only this screen's state. The removal reaches the server with the next withdrawal
    // request.
    if (await this.confirm(paperDeletion)) this.chosen.set(null);
  }

  /** Returns a message if the last withdrawal was too recent or the fees are too low. */
  protected obstacle(): [text: string, title: string] | undefined {
    const profile = this.profile();
    switch (withdrawalObstacle(profile, this.fees().value(), currentTime())) {
      case 'too soon':
        return [
          'Perioada între două retrageri ale onorariilor nu poate fi mai mică de o lună.',
          'Perioada minimă între retrageri',
        ];
      case 'too little':
        return [
          `Trebuie să acumulați minimum ${leastWithdrawal(profile)} de lei pentru a putea solicita retragerea onorariilor.`,
          'Sumă minimă retragere',
        ];
      default:
        return undefined;
    }
  }

  /**
   * The confirmation opens only without an obstacle, which spares the doctor a dialog that would
   * lead to a refusal.
   */
  protected askToConfirm(): void {
    if (!this.reportObstacle()) this.isConfirming.set(true);
  }

  /**
   * Returns true if it has warned the doctor, which tells askToConfirm() and cashOut() to stop.
   */
  private reportObstacle(): boolean {
    const obstacle = this.obstacle();
    if (!obstacle) return false;
    this.analytics.logEvent(`Solicitare de a retrage onorarii in valoare de ${this.fees().value()} lei`);
    this.toasts.warning(...obstacle);
    return true;
  }

  private reportUnknownFees(): void {
    this.toasts.error('Vă rugăm să încercați mai târziu.', 'Solicitarea nu a putut fi efectuată');
    const notice = [
      'Nu s-a putut efectua solicitarea de onorarii. Posibil Bug!',
      `doctorId: ${this.accounts.userId()}`,
    ].join('\n');
    // Not awaited, since the doctor has already seen the error and nothing depends on the notice.
    void this.connection.call('logSlackMessage', notice, 'errors');
  }
}
