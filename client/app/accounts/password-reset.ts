import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/platform/accounts';
import { PlatformConnection } from '@app/platform/platform-connection';
import { newPasswordFields } from '@app/services/form-rules';
import { PasswordFormComponent } from './password-form';

/** Where the link of the recovery mail leads: the user chooses a new password, and signs in with it. */
@Component({
  selector: 'password-reset',
  template: `
    @if (!loggedIn) {
      <password-form
        leadsTo="/login"
        [title]="'Resetare parolă' | i18n"
        [form]="resetPasswordForm"
        [save]="resetPassword"
      />
    }
  `,
  imports: [TranslatePipe, PasswordFormComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordResetComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly token = input.required<string>();
  protected readonly loggedIn = !!this.accounts.userId();
  protected readonly resetPasswordForm = new FormGroup(newPasswordFields());

  constructor() {
    // The link may be for another account than the one in use: nothing of that may stay.
    if (this.loggedIn) void this.accounts.logout().then(() => location.reload());
  }

  protected readonly resetPassword = async (): Promise<void> => {
    const { newPassword } = this.resetPasswordForm.getRawValue();
    await this.connection.call('resetPassword', this.token(), newPassword);
    // The reset signs the connection in, but the user is to do so with the new password.
    await this.accounts.logout();
  };
}
