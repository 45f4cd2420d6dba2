/*
 * Signs up two kinds of users: those who register with an e-mail address and a password, and those
 * who come from a social login and must still accept the terms. `pendingUser` tells them apart and
 * so decides the initial values, the password rule and the server method. After a successful call
 * through `Accounts.signUp`, the event is reported and `ReturnUrl` opens the next page. A refusal
 * is shown in the form, unless a social sign-up has expired, which resets it and emits
 * `onExpiredSignup`.
 */
import { TitleCasePipe } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { emailAddress, passwordLength, showErrors, textControl } from '@app/kit/form/form-rules';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { readCookie } from '@app/data/browser-storage';
import { ExistingUserService } from '@app/services/existing-user.service';
import { HelpersService } from '@app/services/helpers.service';
import { userAction } from '@app/services/user-action';
import { publicSiteUrl } from '@model/deployment';
import { hashPassword } from '@model/rules/credentials';
import { FormError } from './form-error';
import { duplicateEmailError, reasonOf } from './refused-address';
import { ReturnUrl } from './return-url';

@Component({
  selector: 'signup-panel',
  templateUrl: './signup-panel.html',
  styleUrl: './sign-in.css',
  imports: [BusyDirective, ReactiveFormsModule, TranslatePipe, FormField, FormError, TitleCasePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SignupPanelComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly analytics = inject(AnalyticsService);
  private readonly helpers = inject(HelpersService);
  private readonly existingUser = inject(ExistingUserService);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly returnUrl = inject(ReturnUrl);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly email = input('');
  readonly onSuccessfulSignup = output();
  readonly onExpiredSignup = output();
  readonly showRecoverPasswordModalEvent = output();

  protected readonly termsUrl = publicSiteUrl('terms-and-conditions.html');
  protected readonly privacyUrl = publicSiteUrl('privacy-policy.html');
  protected readonly duplicateEmailError = duplicateEmailError;
  protected readonly error = signal('');

  /** A user who has signed up through a social network, but must still accept the terms. */
  protected readonly pendingUser = computed(() => this.existingUser.token() && this.existingUser.user());
  /**
   * 'EMAIL' is used whenever the helper finds no account type.
   */
  protected readonly accountType = computed(
    () => this.helpers.extractWelcomeBackObjectFromUser(this.pendingUser())?.accountType ?? 'EMAIL',
  );
  /**
   * A new form is built when the pending user changes or, without one, when the `email` input
   * changes; text typed before is not carried over. A pending user has no password rule, because
   * `finalizeSocialSignUp` sends no password. The control still exists, so the form has the same
   * shape in both cases.
   */
  protected readonly signupForm = computed(() => {
    const user = this.pendingUser();
    const email = user ? user.emails?.[0]?.address : this.email();
    return new FormGroup({
      firstName: textControl(Validators.required, user?.patientProfile?.firstName),
      lastName: textControl(Validators.required, user?.patientProfile?.lastName),
      email: textControl([Validators.required, emailAddress], email),
      password: user ? textControl() : textControl([Validators.required, passwordLength]),
      /** True if the patient refuses notifications and offers. */
      marketingAgreement: new FormControl(false, { nonNullable: true }),
    });
  });

  constructor() {
    // Elsewhere, the meta tags belong to the page around the panel.
    if (this.returnUrl.isOnSignInPage) {
      this.helpers.setMetaTags('Înregistrare | Kelvora', 'Creează un cont nou pe Kelvora');
    }
    // Resets the shared service along with the panel, so that a pending user is not left over for
    // the next sign-up form.
    inject(DestroyRef).onDestroy(() => this.existingUser.reset());
  }

  protected readonly signup = userAction(
    async () => {
      if (this.signupForm().invalid) {
        this.error.set('Există erori în formular');
        return showErrors(this.signupForm(), this.element);
      }
      // Both values are read before the sign-up, which could change `pendingUser` and with it the
      // form and the account type.
      const { email } = this.signupForm().getRawValue();
      const type = this.accountType();
      await (this.pendingUser() ? this.finalizeSocialSignUp() : this.createPatientUser());
      this.report('Signup Successful', email, type);
      this.analytics.logFbCompleteRegistration();
      // The navigation starts before the event is emitted but is awaited after it, so listeners
      // need not wait for the next page.
      const opened = this.returnUrl.openPageAfterSignUp();
      this.onSuccessfulSignup.emit();
      // Until the next page opens, the button stays busy.
      await opened;
    },
    (refusal) => {
      // A 403 counts as expired only for a pending user whose address is not taken. 'Email already
      // exists.' comes back from `reasonOf` as `duplicateEmailError`, so it stays in the form,
      // where the user can correct the address.
      const reason = reasonOf(refusal);
      const isExpired = this.pendingUser() && refusal.error === 403 && reason !== duplicateEmailError;
      if (!isExpired) return this.error.set(reason);
      this.existingUser.reset();
      this.toasts.error(
        this.translate.instant('Înregistrarea a expirat. Încearcă din nou'),
        this.translate.instant('Eroare autentificare'),
      );
      this.onExpiredSignup.emit();
    },
  );

  private async createPatientUser(): Promise<void> {
    const { firstName, lastName, email, password, marketingAgreement } = this.signupForm().getRawValue();
    this.report('FinalizeEmailSignUp', email, this.accountType());
    const profile = {
      firstName: firstName.trim(),
      lastName: lastName.trim(),
      profilePicture: null,
      fbTrackingData: { fbc: readCookie('_fbc'), fbp: readCookie('_fbp') },
    };
    // The checkbox records a refusal but the server expects consent, hence the negation: an
    // unticked box (false) is sent as true.
    await this.accounts.signUp(
      () => this.connection.call('createPatientUser', email, password, profile, !marketingAgreement),
      { user: { email }, password: hashPassword(password) },
    );
  }

  /**
   * Call it only with a pending user. Both assertions then hold, because `pendingUser` is truthy
   * only if `token()` is too.
   */
  private async finalizeSocialSignUp(): Promise<void> {
    const { firstName, lastName, email, marketingAgreement } = this.signupForm().getRawValue();
    const { _id } = this.pendingUser()!;
    const { sequence } = this.existingUser.token()!.userToken;
    this.report('FinalizeSocialSignUp', email, this.accountType());
    const type = this.accountType();
    // `as const` makes this a pair, so that the spread below fills exactly two arguments.
    const names = [firstName.trim(), lastName.trim()] as const;
    await this.accounts.signUp(
      () => this.connection.call('finalizeSocialSignUp', _id, email, ...names, !marketingAgreement, type),
      { selector: { id: _id }, token: sequence },
    );
  }

  private report(event: string, email: string, type: string): void {
    this.analytics.logToGoogleAnalytics(event, analyticsAction`email: ${{ email }}`);
    this.analytics.segmentTrack(event, { email, type });
  }
}
