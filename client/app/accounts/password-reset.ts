import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { newPasswordFields } from '@app/kit/form/form-rules';
import { Loader } from '@app/kit/loader';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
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
    } @else if (isLoggingOut()) {
      <div class="ui active centered inline loader"></div>
    } @else {
      <div class="ui text container">
        <div class="ui error message" role="alert">
          {{ 'Deconectarea nu a reușit. Te rugăm să încerci din nou.' | i18n }}
        </div>
        <button type="button" class="ui primary button" (click)="startSignedOut()">
          {{ 'Încearcă din nou' | i18n }}
        </button>
      </div>
    }
  `,
  styles: `
    .loader,
    .container {
      margin-top: 2rem;
    }
  `,
  imports: [TranslatePipe, Loader, PasswordFormComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordResetComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  readonly token = input.required<string>();
  protected readonly loggedIn = !!this.accounts.userId();
  protected readonly isLoggingOut = signal(false);
  protected readonly resetPasswordForm = new FormGroup(newPasswordFields());

  constructor() {
    if (this.loggedIn) void this.startSignedOut();
  }

  /** The link may be for another account than the one in use: nothing of that may stay. */
  protected async startSignedOut(): Promise<void> {
    this.isLoggingOut.set(true);
    try {
      await this.accounts.logout();
      location.reload();
    } catch (error) {
      console.warn('The logout failed', error);
      this.isLoggingOut.set(false);
    }
  }

  protected readonly resetPassword = async (): Promise<void> => {
    const { newPassword } = this.resetPasswordForm.getRawValue();
    await this.connection.call('resetPassword', this.token(), newPassword);
    // The reset signs the connection in, but the user is to do so with the new password.
    this.connection.notify('logout');
  };
}
