/*
 * Asks for a new e-mail address twice in a modal and sends it with the `updatePatientEmail` call.
 * A parent opens the modal through `open`; `addEmail` then checks the form, makes the call and
 * hides the modal. A failed call skips the hiding, and its translated reason appears as a toast.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { emailAddress, equalTo, showErrors, textControl } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/data/platform-connection';
import { userAction } from '@app/services/user-action';
import { reasonOf } from './refused-address';

@Component({
  selector: 'add-email',
  templateUrl: './add-email.html',
  imports: [BusyDirective, ReactiveFormsModule, TranslatePipe, FormField, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddEmailComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  readonly addEmailModal = viewChild.required(KvModalComponent);

  private readonly email = textControl([Validators.required, emailAddress]);
  protected readonly form = new FormGroup({
    email: this.email,
    confirmEmail: textControl([Validators.required, equalTo(this.email)]),
  });

  protected readonly wasInvalid = signal(false);

  open(): void {
    this.addEmailModal().show();
  }

  protected readonly addEmail = userAction(
    async () => {
      // Set on each attempt, so a valid second attempt clears the flag that an invalid first one
      // left behind.
      this.wasInvalid.set(this.form.invalid);
      if (this.form.invalid) return showErrors(this.form, this.addEmailModal().modal);
      // Only `email` is sent, because `confirmEmail` exists just for the validation. Hiding comes
      // after the `await`, so the modal closes only once the call has succeeded.
      await this.connection.call('updatePatientEmail', this.email.value);
      this.addEmailModal().hide();
    },
    (error) => this.toasts.error(this.translate.instant(reasonOf(error))),
  );
}
