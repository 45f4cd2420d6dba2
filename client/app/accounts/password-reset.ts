import { ChangeDetectionStrategy, Component, computed, inject, Injector, input } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { newPasswordFields } from '@app/kit/form/form-rules';
import { Loader } from '@app/kit/loader';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import { Users } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService } from '@app/services/helpers.service';
import type { LinkOwner } from '@model/contract/passwords';
import { hashPassword } from '@model/rules/credentials';
import { filter, firstValueFrom } from 'rxjs';
import { PasswordFormComponent } from './password-form';
import { PasswordRecoveryComponent } from './password-recovery';

/** Where the link of the recovery mail leads: the user chooses a new password, and signs in with it. */
@Component({
  selector: 'password-reset',
  templateUrl: './password-reset.html',
  imports: [TranslatePipe, Loader, PasswordFormComponent, PasswordRecoveryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class PasswordResetComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);
  private readonly injector = inject(Injector);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  readonly token = input.required<string>();
  /** Asked for once: by saving, the link is used up. */
  protected readonly owner = answerOf('passwordLinkOwner', () => [this.token()]).value;
  protected readonly userId = this.accounts.userId;
  protected readonly resetPasswordForm = new FormGroup(newPasswordFields());

  protected readonly resetPassword = async (): Promise<void> => {
    const password = hashPassword(this.resetPasswordForm.getRawValue().newPassword);
    const { address: email } = this.owner() as LinkOwner;
    const { id } = await createOnce(
      () => this.connection.call('resetPassword', this.token(), password),
      () => this.connection.call('login', { user: { email }, password }),
    );
    await this.rememberUser(id);
    // The reset signs the connection in, but the user is to do so with the new password.
    void this.connection.call('logout');
    if (this.accounts.userId()) this.accounts.logout();
    this.toasts.success(
      this.translate.instant('Intră în cont cu parola nouă.'),
      this.translate.instant('Parola a fost schimbată'),
    );
  };

  /** For the login page, which greets the one whose password it is. */
  private async rememberUser(userId: string): Promise<void> {
    const { ready, isRefused, stop } = this.connection.subscribe('user');
    const isAnswered = toObservable(
      computed(() => ready() || isRefused()),
      { injector: this.injector },
    );
    await firstValueFrom(isAnswered.pipe(filter(Boolean)));
    const user = Users.get(userId);
    if (user) this.helpers.saveUserLoginDetails(user);
    stop();
  }
}
