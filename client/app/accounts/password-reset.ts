import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { BackBar } from '@app/kit/back-bar';
import { FieldErrors } from '@app/kit/field-errors';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Accounts } from '@app/platform/accounts';
import { PlatformConnection } from '@app/platform/platform-connection';
import { newPasswordFields, showErrors } from '@app/services/form-rules';

/** Where the link of the recovery mail leads: the user chooses a new password, and signs in with it. */
@Component({
  selector: 'password-reset',
  templateUrl: './password-reset.html',
  imports: [ReactiveFormsModule, RouterLink, BackBar, FieldErrors, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordResetComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly passwordChangeErrorModal = viewChild.required(KvModalComponent);

  readonly token = input.required<string>();
  protected readonly loggedIn = !!this.accounts.userId();
  protected readonly resetPasswordForm = new FormGroup(newPasswordFields());
  protected readonly saving = signal(false);

  constructor() {
    // The link may be for another account than the one in use: nothing of that may stay.
    if (this.loggedIn) void this.accounts.logout().then(() => location.reload());
  }

  protected async resetPassword(): Promise<void> {
    if (this.saving()) return;
    if (this.resetPasswordForm.invalid) return showErrors(this.resetPasswordForm, this.element);
    this.saving.set(true);
    try {
      await this.connection.call(
        'resetPassword',
        this.token(),
        this.resetPasswordForm.controls.newPassword.value,
      );
      // The reset signs the connection in, but the user is to do so with the new password.
      await this.accounts.logout();
      await this.router.navigateByUrl('/login');
    } catch {
      this.passwordChangeErrorModal().show();
    } finally {
      this.saving.set(false);
    }
  }
}
