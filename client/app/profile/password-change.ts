import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PasswordFormComponent } from '@app/accounts/password-form';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { PlatformConnection } from '@app/platform/platform-connection';
import { newPasswordFields } from '@app/services/form-rules';

/** Replaces the signed-in user's password. */
@Component({
  selector: 'password-change',
  template: `
    <password-form
      leadsTo="/profile/overview"
      [title]="'Schimbare parolă' | i18n"
      [form]="changePasswordForm"
      [save]="changePassword"
    />
  `,
  imports: [TranslatePipe, PasswordFormComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordChangeComponent {
  private readonly connection = inject(PlatformConnection);

  protected readonly changePasswordForm = new FormGroup({
    oldPassword: new FormControl('', { nonNullable: true, validators: Validators.required }),
    ...newPasswordFields(),
  });

  protected readonly changePassword = (): Promise<void> => {
    const { oldPassword, newPassword } = this.changePasswordForm.getRawValue();
    return this.connection.call('changePassword', oldPassword, newPassword);
  };
}
