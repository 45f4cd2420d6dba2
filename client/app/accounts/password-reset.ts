import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { newPasswordFields } from '@app/kit/form/form-rules';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { exactlyOnce } from '@app/data/exactly-once';
import { writeCookie } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService, WELCOME_BACK } from '@app/services/helpers.service';
import { leaveOlderDraftsTo } from '@app/services/older-drafts';
import { hashPassword } from '@model/rules/credentials';
import { PasswordFormComponent } from './password-form';
import { PasswordRecoveryComponent } from './password-recovery';

/** Where the link of the recovery mail leads: the user chooses a new password, and signs in with it. */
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
    // The link may be somebody else's.
    inject(Accounts).logout();
  }

  protected readonly resetPassword = async (): Promise<void> => {
    const password = hashPassword(this.resetPasswordForm.getRawValue().newPassword);
    const reset = () => this.connection.call('resetPassword', this.token(), password);
    // If its answer is lost, the link still holds. Where it doesn't, nobody can tell whether this has used it up.
    await exactlyOnce(reset, reset);
    this.greetNobodyElse();
    // The reset signs the connection in, but the user is to do so with the new password.
    void this.connection.call('logout');
  };

  /** The login greets whom this device remembers. By now the one who has the new password is here, and their record alone. */
  private greetNobodyElse(): void {
    const remembered = this.helpers.getUserLoginDetailsFromCookies()?.emails![0]!.address;
    if (!remembered || Users.findOne(({ emails }) => emails?.[0]?.address === remembered)) return;
    leaveOlderDraftsTo(remembered);
    writeCookie(WELCOME_BACK, '', 0);
  }
}
