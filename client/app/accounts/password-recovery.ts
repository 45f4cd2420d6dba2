import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/unanswered';
import { FlowOutlets } from '@app/services/flow-outlets';
import type { PlatformError } from '@model/ddp/messages';

/** Has a link for a new password mailed to somebody who forgot theirs. Closing it ends the login flow. */
@Component({
  selector: 'password-recovery',
  templateUrl: './password-recovery.html',
  imports: [TranslatePipe, FormField, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordRecoveryComponent {
  private readonly connection = inject(PlatformConnection);
  protected readonly outlets = inject(FlowOutlets);
  private readonly recoveryModal = viewChild.required(KvModalComponent);

  protected readonly email = signal('');
  protected readonly state = signal<'asking' | 'sending' | 'sent'>('asking');
  protected readonly error = signal('');

  open(): void {
    this.email.set('');
    this.state.set('asking');
    this.error.set('');
    this.recoveryModal().show();
  }

  protected close(): void {
    this.recoveryModal().hide();
  }

  protected async sendRecoveryMail(): Promise<void> {
    this.state.set('sending');
    this.error.set('');
    try {
      await this.connection.call('forgotPassword', this.email());
      this.state.set('sent');
      // The pressed button is gone: the dialog keeps the keyboard.
      this.recoveryModal().modal.focus();
    } catch (error) {
      this.error.set(
        isRefused(error) ? 'Adresa de email nu a fost gasită' : (error as PlatformError).reason!,
      );
      this.state.set('asking');
    }
  }
}
