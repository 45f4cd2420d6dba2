/*
 * Asks for the old password and a new one and sends both to the server as hashes. This class
 * defines only the fields and the request. The shared password form shows them, and receives the
 * save action and the route that follows it as inputs.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormGroup, Validators } from '@angular/forms';
import { PasswordFormComponent } from '@app/accounts/password-form';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { newPasswordFields, textControl } from '@app/kit/form/form-rules';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { hashPassword } from '@model/rules/credentials';

@Component({
  selector: 'password-change',
  template: `
    <password-form
      leadsTo="/profile/overview"
      [title]="'Schimbare parolă' | i18n"
      [username]="user()?.emails?.[0]?.address"
      [form]="changePasswordForm"
      [save]="changePassword"
    />
  `,
  imports: [TranslatePipe, PasswordFormComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class PasswordChangeComponent {
  private readonly connection = inject(PlatformConnection);
  protected readonly user = inject(Accounts).user;

  protected readonly changePasswordForm = new FormGroup({
    oldPassword: textControl(Validators.required),
    ...newPasswordFields(),
  });

  /**
   * An arrow function, because the template passes it to the password form as a value: a plain
   * method would lose `this` when called from there. The returned promise lets the form wait for
   * the request, and rejects if the call fails.
   */
  protected readonly changePassword = async (): Promise<void> => {
    const { oldPassword, newPassword } = this.changePasswordForm.getRawValue();
    await this.connection.call('changePassword', hashPassword(oldPassword), hashPassword(newPassword));
  };
}
