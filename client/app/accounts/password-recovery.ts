/*
 * Requests a recovery mail for an address typed into a modal. `open` clears the previous attempt
 * before it shows the modal, and `sendRecoveryMail` ends by setting either `isSent` or `error`.
 * The address can change while a request is running, so a result counts only if its address still
 * equals `email`.
 */
import { ChangeDetectionStrategy, Component, inject, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PlatformConnection } from '@app/data/platform-connection';
import { userAction } from '@app/services/user-action';

@Component({
  selector: 'password-recovery',
  templateUrl: './password-recovery.html',
  imports: [BusyDirective, TranslatePipe, FormField, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordRecoveryComponent {
  private readonly connection = inject(PlatformConnection);
  readonly closed = output();
  private readonly recoveryModal = viewChild.required(KvModalComponent);

  protected readonly email = signal('');
  protected readonly isSent = signal(false);
  protected readonly error = signal('');

  open(): void {
    // Emptying the address also makes a late reply to an earlier request fail the comparison in
    // `sendRecoveryMail`.
    this.email.set('');
    this.isSent.set(false);
    this.error.set('');
    this.recoveryModal().show();
  }

  protected close(): void {
    this.recoveryModal().hide();
  }

  protected readonly sendRecoveryMail = userAction(
    async (email: string) => {
      this.error.set('');
      await this.connection.call('forgotPassword', { email });
      // If the field has changed since the click, this reply belongs to the old address and
      // mustn't mark the new one as sent.
      if (email !== this.email()) return;
      this.isSent.set(true);
      // Keep the focus in the dialog, because the clicked button has disappeared.
      this.recoveryModal().modal.focus();
    },
    (_refusal, email) => {
      if (email === this.email()) this.error.set('Adresa de email nu a fost gasită');
    },
  );
}
