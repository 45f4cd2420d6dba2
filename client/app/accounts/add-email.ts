import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/platform/platform-connection';
import { emailAddress, equalTo } from '@app/services/form-rules';
import type { PlatformError } from '@model/ddp/messages';
import { reasonOf } from './refused-address';

/** Asks a signed-in patient without an e-mail address for one, to be told there of the doctor's answer. */
@Component({
  selector: 'add-email',
  templateUrl: './add-email.html',
  styles: `
    [role='alert']:not(:empty) {
      margin-top: 1rem;
    }
  `,
  imports: [ReactiveFormsModule, TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddEmailComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  readonly addEmailModal = viewChild.required(KvModalComponent);

  private readonly email = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, emailAddress],
  });
  protected readonly form = new FormGroup({
    email: this.email,
    confirmEmail: new FormControl('', { validators: [Validators.required, equalTo(this.email)] }),
  });
  /** A send was refused, and none has succeeded since. */
  protected readonly error = signal(false);

  open(): void {
    this.addEmailModal().show();
  }

  protected addEmail(): void {
    this.error.set(this.form.invalid);
    if (this.form.invalid) return;
    this.addEmailModal().hide();
    this.connection
      .call('updatePatientEmail', this.email.value)
      .catch((error: PlatformError) => this.toasts.error(this.translate.instant(reasonOf(error))));
  }
}
