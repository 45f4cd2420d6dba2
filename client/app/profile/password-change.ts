import { ChangeDetectionStrategy, Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BackBar } from '@app/kit/back-bar';
import { FieldErrors } from '@app/kit/field-errors';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { PlatformConnection } from '@app/platform/platform-connection';
import { newPasswordFields, showErrors } from '@app/services/form-rules';

/** Replaces the signed-in user's password. */
@Component({
  selector: 'password-change',
  templateUrl: './password-change.html',
  imports: [ReactiveFormsModule, RouterLink, TranslatePipe, BackBar, FieldErrors, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordChangeComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly passwordChangeErrorModal = viewChild.required(KvModalComponent);

  protected readonly changePasswordForm = new FormGroup({
    oldPassword: new FormControl('', { nonNullable: true, validators: Validators.required }),
    ...newPasswordFields(),
  });
  protected readonly saving = signal(false);

  protected async changePassword(): Promise<void> {
    if (this.saving()) return;
    if (this.changePasswordForm.invalid) return showErrors(this.changePasswordForm, this.element);
    const { oldPassword, newPassword } = this.changePasswordForm.getRawValue();
    this.saving.set(true);
    try {
      await this.connection.call('changePassword', oldPassword, newPassword);
      await this.router.navigateByUrl('/profile/overview');
    } catch {
      this.passwordChangeErrorModal().show();
    } finally {
      this.saving.set(false);
    }
  }
}
