import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { newPasswordFields } from '@app/kit/form/form-rules';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { repeatIfLost } from '@app/data/exactly-once';
import { writeCookie } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService, WELCOME_BACK } from '@app/services/helpers.service';
import { leaveOlderDraftsTo } from '@app/services/older-drafts';
import { hashPassword } from '@model/rules/credentials';
import { PasswordFormComponent } from './password-form';
import { PasswordRecoveryComponent } from './password-recovery';

/** Opened by the link in a password recovery e-mail: asks for a new password. */
@Component({
  selector: 'password-reset',
  templateUrl: './password-reset.html',
  imports: [TranslatePipe, PasswordFormComponent, PasswordRecoveryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class PasswordResetComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);

  readonly token = input.required<string>();
  protected readonly resetPasswordForm = new FormGroup(newPasswordFields());

  constructor() {
    // Log out first, because the link may belong to another account.
    inject(Accounts).logout();
  }

  protected readonly resetPassword = async (): Promise<void> => {
    const password = hashPassword(this.resetPasswordForm.getRawValue().newPassword);
    const reset = () => this.connection.call('resetPassword', this.token(), password);
    await repeatIfLost(reset);
    this.forgetOtherUser();
    // A password reset also signs the user in. Log out, so that the user logs in with the new password.
    void this.connection.call('logout');
  };

  private forgetOtherUser(): void {
    const remembered = this.helpers.getUserLoginDetailsFromCookies()?.emails![0]!.address;
    if (!remembered || Users.findOne(({ emails }) => emails?.[0]?.address === remembered)) return;
    leaveOlderDraftsTo(remembered);
    writeCookie(WELCOME_BACK, '', 0);
  }
}
