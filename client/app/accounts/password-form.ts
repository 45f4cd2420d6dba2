import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { BackBar } from '@app/kit/back-bar';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';

/** The screen on which a user chooses a new password. Its owner has the form, saves it, and may offer another way where that was refused. */
@Component({
  selector: 'password-form',
  templateUrl: './password-form.html',
  imports: [BusyDirective, ReactiveFormsModule, RouterLink, TranslatePipe, BackBar, FormField, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordFormComponent {
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly passwordChangeErrorModal = viewChild.required(KvModalComponent);

  /** Translated already. */
  readonly title = input.required<string>();
  /** Where the user goes from here, with a new password or without. */
  readonly leadsTo = input.required<string>();
  /** The address that the user signs in with, where it is known. */
  readonly username = input<string>();
  /** The `newPasswordFields`, and `oldPassword` where it is asked for. */
  readonly form = input.required<FormGroup>();
  readonly save = input.required<() => Promise<void>>();

  protected readonly submit = userAction(
    async () => {
      if (this.form().invalid) return showErrors(this.form(), this.element);
      await this.save()();
      // The way back doesn't lead here again: a mailed link works once, and would sign the user out.
      return () => this.router.navigateByUrl(this.leadsTo(), { replaceUrl: true });
    },
    ({ reason }) => {
      if (this.destroyRef.destroyed) return;
      if (reason !== 'Incorrect password') return this.passwordChangeErrorModal().show();
      this.form().get('oldPassword')?.setErrors({ incorrect: true });
      this.element.querySelector<HTMLElement>('[formControlName="oldPassword"]')?.focus();
    },
  );
}
