import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { methodResource } from '@app/data/method-resource';
import { PlatformConnection } from '@app/data/platform-connection';
import { InvoiceDetailsComponent } from '@app/invoices/invoice-details';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { formValue } from '@app/kit/form/form-value';
import { KV_MODAL } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import { displayName } from '@app/pipes/display-name.pipe';
import type { NotificationChannels } from '@model/contract/notifications';
import type { InvoiceData } from '@model/records/doctor-profile';
import type { User } from '@model/records/user';
import { invoiceSource, isPdf } from '@model/rules/doctor-files';
import { phoneOf } from '@model/rules/phone-of';
import { activeContract } from '@model/rules/withdrawals';
import { ContractType } from '@model/tables/contracts';
import { isOnAnyChannel, NotificationChannelsComponent } from '../shared/notification-channels';
import { notifier } from '../shared/notifier';
import { seenFile } from '../shared/seen-file';
import { UserHeading } from '../shared/user-heading';
import { ibanNotice, transferText } from './fee-transfer';
import { UserDialog } from '../shared/user-dialog';

const latestTransfer = (user: User | undefined) => user?.doctorProfile?.feeTransfers?.at(-1);

@Component({
  selector: 'doctor-commit-transfer',
  templateUrl: './doctor-commit-transfer.html',
  styles: `
    notification-channels {
      flex: 0 0 100%;
    }
    .replaced {
      color: var(--warning);
    }
    .form {
      margin-top: 1rem;
    }
  `,
  imports: [
    BusyDirective,
    FileDialog,
    FormField,
    InvoiceDetailsComponent,
    NotificationChannelsComponent,
    ReactiveFormsModule,
    UserHeading,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorCommitTransferComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);
  /** Shows no error: `commitTransfer` shows it together with the message. */
  private readonly notify = notifier(() => undefined);
  private readonly toasts = inject(Toasts);
  private readonly viewer = viewChild.required(FileDialog);

  protected readonly fees = methodResource('getDoctorNotTransferredFees', () => [this.userId()]);

  private readonly profile = computed(() => this.user()?.doctorProfile);
  protected readonly transfer = computed(() => latestTransfer(this.user()));
  protected readonly invoice = seenFile(() => this.transfer()?.invoiceData?.fileId);
  private readonly contract = computed(() => {
    const profile = this.profile();
    return profile && activeContract(profile);
  });
  protected readonly doctorEntityName = computed(() => {
    const contract = this.contract();
    if (!contract) return 'Necompletat';
    const { contractType, legalEntityName = '' } = contract;
    return contractType === ContractType.PERSOANA_FIZICA ? contractType : legalEntityName;
  });
  protected readonly doctorIBAN = computed(() => {
    const contract = this.contract();
    return contract ? (contract.IBAN ?? '') : 'Niciun IBAN';
  });
  protected readonly ibanHint = computed(() => {
    const profile = this.profile();
    return (profile && ibanNotice(profile)) ?? '';
  });
  protected readonly feesToTransfer = computed(() =>
    this.contract() ? transferText(this.profile()!, String) : '',
  );

  protected readonly messageField = new FormControl('Onorariile au fost transferate', { nonNullable: true });
  private readonly message = formValue(this.messageField);
  protected readonly channels = signal<NotificationChannels>({
    app: true,
    push: true,
    email: false,
    sms: false,
  });
  protected readonly hasPhoneNumber = computed(
    () => !!this.user()?.marketingCommunicationOptions && !!phoneOf(this.user()),
  );
  protected readonly formsAreValid = computed(() => !!this.message() && isOnAnyChannel(this.channels()));

  protected override obstacle(): string {
    const isApproved = this.transfer()?.committed && !this.commitTransfer.isBusy();
    if (isApproved) return 'Transferul a fost deja aprobat.';
    const isOutdated = this.hasChanged((user) => [
      latestTransfer(user)?.date,
      activeContract(user.doctorProfile!)?.IBAN,
    ]);
    return isOutdated
      ? 'Solicitarea sau IBAN-ul s-a schimbat între timp. Închide fereastra și verifică din nou.'
      : super.obstacle();
  }

  override open(userId: string): void {
    // Don't focus a field, because the dialog could scroll past the details of the withdrawal.
    super.open(userId, { autofocus: false });
    this.invoice.see();
    // SMS may still be selected from the previous doctor.
    if (!this.hasPhoneNumber()) this.channels.update((channels) => ({ ...channels, sms: false }));
  }

  protected viewInvoice(invoiceData: InvoiceData): void {
    const { fileId, fileType } = invoiceData;
    this.invoice.see();
    this.viewer().open({
      title: 'Factura',
      address: invoiceSource(this.userId()!, invoiceData),
      fileName: `factura-${fileId}.${isPdf(fileType) ? 'pdf' : 'png'}`,
      type: fileType,
    });
  }

  protected readonly commitTransfer = this.action<[user: User | undefined]>(
    async (userId, user) => {
      const [message, channels] = [this.message(), this.channels()];
      await this.connection.call('commitDoctorTransfer', userId);
      this.toasts.success('Transferul a fost aprobat!');
      this.close(userId);
      void this.notify(userId, message, '/profile/doctor-fees', channels).then((isNotified) => {
        const text = `${displayName(user)}: Transfer aprobat. Trimite-i mesajul: ${message}`;
        if (!isNotified) this.toasts.error(text, 'Eroare la trimitere!', { timeOut: 0 });
      });
    },
    ({ reason, message }, _userId, user) =>
      this.toasts.error(`${displayName(user)}: Eroare la aprobare!`, reason ?? message, { timeOut: 0 }),
  );
}
