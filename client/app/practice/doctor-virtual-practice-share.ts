/*
 * Lets a doctor share the link to the virtual practice, by copying text or by sending the link via
 * SMS or e-mail. The link and the invitation are computed from the doctor's own profile and follow
 * its changes. Both submit handlers come from `sending`, which checks one field, calls the server
 * and reports the outcome in a toast. Each handler looks at its own field alone, so a wrong phone
 * number doesn't block an e-mail.
 */
import { PercentPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, ValidatorFn, Validators } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { BackBar } from '@app/kit/back-bar';
import { clipboard } from '@app/kit/clipboard';
import { HelpButton } from '@app/kit/help-button';
import { FormField } from '@app/kit/form/form-field';
import { emailAddress, phoneNumber, textControl } from '@app/kit/form/form-rules';
import { Loader } from '@app/kit/loader';
import { Toasts } from '@app/kit/toast/toasts';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { userAction } from '@app/services/user-action';
import { absoluteUrl } from '@model/deployment';
import { practiceInvitation } from '@model/rules/practice-invitation';

@Component({
  selector: 'doctor-virtual-practice-share',
  templateUrl: './doctor-virtual-practice-share.html',
  styleUrls: ['./practice-settings.css', './doctor-virtual-practice-share.css'],
  imports: [
    BusyDirective,
    PercentPipe,
    ReactiveFormsModule,
    RouterLink,
    BackBar,
    HelpButton,
    FormField,
    Loader,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorVirtualPracticeShareComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly copy = clipboard();
  private readonly toasts = inject(Toasts);

  private readonly profile = ownDoctorProfile();
  protected readonly practice = computed(() => this.profile()?.virtualPractice);
  protected readonly virtualPracticeBasePath = absoluteUrl('dr/');
  /**
   * Is the bare base path as long as there is no profile or username.
   */
  protected readonly link = computed(() => this.virtualPracticeBasePath + (this.practice()?.username ?? ''));
  /**
   * Read this only once the profile is there: the assertion doesn't check it. Declaring it earlier
   * is harmless, since a computed signal runs only when it is read.
   */
  protected readonly invitation = computed(() => practiceInvitation(this.profile()!, this.link()));

  protected readonly contactForm = new FormGroup({ phone: textControl(), email: textControl() });
  /**
   * Must stay below `contactForm`, because initializers run in order and this one reads a control
   * at once.
   */
  protected readonly sendLinkViaSms = this.sending(
    this.contactForm.controls.phone,
    phoneNumber,
    'sendVirtualPracticeLinkViaSms',
    'via SMS',
  );
  protected readonly sendLinkViaEmail = this.sending(
    this.contactForm.controls.email,
    emailAddress,
    'sendVirtualPracticeLinkViaEmail',
    'via e-mail',
  );

  protected copyToClipboard(text: string): void {
    void this.copy(text, text, 'Ai copiat în clipboard');
  }

  /** Creates the submit handler for one field, which is validated only on submit. */
  private sending(
    field: FormControl<string>,
    rule: ValidatorFn,
    method: 'sendVirtualPracticeLinkViaSms' | 'sendVirtualPracticeLinkViaEmail',
    way: string,
  ) {
    const send = userAction(
      async () => {
        const receiver = field.value;
        // The server gets the doctor's id and the base path without the username, not the finished
        // link. The id is asserted, so a doctor must be logged in.
        await this.connection.call(method, this.accounts.userId()!, this.virtualPracticeBasePath, receiver);
        // Keep text that was typed while the message was being sent.
        if (field.value === receiver) field.reset();
        this.toasts.success(
          'Linkul către cabinetul tău virtual a fost trimis cu succes.',
          `Mesajul a fost trimis ${way}!`,
        );
      },
      () =>
        this.toasts.error(
          'A apărut o eroare iar link-ul nu a putut fi trimis. Vă rugăm să încercați din nou.',
          `Mesajul nu a fost trimis ${way}!`,
        ),
    );
    // Handles an event of an element that contains the field's input, such as the form's submit
    // event.
    const sendIfValid = ({ target }: Event) => {
      // An empty field reports only that it is required, since the second rule runs only if the
      // first one passes. If both return null, the errors are cleared and the field counts as
      // valid. When the value changes, Angular runs the control's own validators again and their
      // result replaces these errors.
      field.setErrors(Validators.required(field) ?? rule(field));
      if (field.valid) return void send();
      // Marks the field, which may never have lost focus, as touched, so that its error can be
      // shown, and takes the user back to the input.
      field.markAsTouched();
      (target as HTMLElement).querySelector('input')!.focus();
    };
    // One member thus serves as both the handler and the source of its busy state.
    return Object.assign(sendIfValid, { isBusy: send.isBusy });
  }
}
