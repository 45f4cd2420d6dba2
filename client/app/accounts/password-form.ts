/*
 * Frames a password form whose controls and save action both come from the parent. `submit` shows
 * the errors of an invalid form, or else awaits `save` and then opens `leadsTo`. A refused old
 * password is marked on its own field, and any other failure opens the error modal.
 */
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
import { MailLink } from '@app/kit/mail-link';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';

@Component({
  selector: 'password-form',
  templateUrl: './password-form.html',
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    RouterLink,
    TranslatePipe,
    BackBar,
    FormField,
    MailLink,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordFormComponent {
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly passwordChangeErrorModal = viewChild.required(KvModalComponent);

  /** The heading, already translated. */
  readonly title = input.required<string>();
  /** The URL to open after the user has saved or cancelled. */
  readonly leadsTo = input.required<string>();
  /** The user's e-mail address, for password managers. */
  readonly username = input<string>();
  readonly form = input.required<FormGroup>();
  /**
   * The input holds a function, hence the double call in `submit`: the first pair of brackets
   * reads the input, the second starts the saving.
   */
  readonly save = input.required<() => Promise<void>>();

  protected readonly submit = userAction(
    async () => {
      if (this.form().invalid) return showErrors(this.form(), this.element);
      await this.save()();
      // Replace the URL: a link from an e-mail works only once, so "back" mustn't open it again.
      return () => this.router.navigateByUrl(this.leadsTo(), { replaceUrl: true });
    },
    ({ reason }) => {
      // Saving can fail after the user has left, when there is no longer a modal to open or a
      // field to focus.
      if (this.destroyRef.destroyed) return;
      if (reason !== 'Incorrect password') return this.passwordChangeErrorModal().show();
      // Only the server can tell that the old password is wrong, so the error is set by hand.
      // Angular validates the control again when its value changes, which removes the error as
      // soon as the user types.
      this.form().get('oldPassword')?.setErrors({ incorrect: true });
      this.element.querySelector<HTMLElement>('[formControlName="oldPassword"]')?.focus();
    },
  );
}
