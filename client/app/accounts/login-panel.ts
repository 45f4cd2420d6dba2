/*
 * Leads a visitor from an e-mail address or a remembered account to the right login or sign-up
 * step, which `signUpStep` holds. An account found in the cookies goes straight to its login;
 * otherwise `continueUsingEmail` asks the server whether the address has an account. Failed logins
 * reported by `accounts` arrive in `explainRefusal`, which either continues with a social sign-up
 * or opens the login page with the refusal in its URL. The parent calls `resetComponent` when its
 * dialog closes.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { emailAddress, showErrors, textControl } from '@app/kit/form/form-rules';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { ExistingUserService } from '@app/services/existing-user.service';
import { NO_FLOWS } from '@app/services/flow-outlets';
import { HelpersService, WelcomeBackCookie } from '@app/services/helpers.service';
import type { PlatformError } from '@model/ddp/messages';
import { LoginExistingUserComponent } from './login-existing-user';
import { explainRefusedLogins, refusalOf } from './refused-logins';
import { SignupPanelComponent } from './signup-panel';
import { SocialSignInComponent } from './social-sign-in';
import { pageOf, ReturnUrl } from './return-url';

/**
 * 'LOGGING_IN' is the start, and the step to which `changeUser` returns. The others are reached
 * from the cookies, from the lookup in `continueUsingEmail` or from a refused login that lacks an
 * agreement.
 */
type SignUpStep =
  | 'LOGGING_IN'
  /** Shows the login for the account that is remembered on this device. */
  | 'COOKIES_USER_EXISTS_LOGIN'
  | 'USER_EXISTS_LOGIN'
  | 'FINALIZE_SIGN_UP_EMAIL'
  | 'FINALIZE_SIGN_UP_SOCIAL';

@Component({
  selector: 'login-panel',
  templateUrl: './login-panel.html',
  styleUrl: './sign-in.css',
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    TranslatePipe,
    FormField,
    LoginExistingUserComponent,
    SignupPanelComponent,
    SocialSignInComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoginPanelComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);
  private readonly analytics = inject(AnalyticsService);
  private readonly pendingUser = inject(ExistingUserService);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly accounts = inject(Accounts);
  private readonly returnUrl = inject(ReturnUrl);

  readonly selectedDoctor = input<string>();
  readonly virtualPracticeUsername = input<string>();
  readonly showCreateDoctorAccountButton = input(true);

  /** Emits after a login or sign-up. */
  readonly hideModalEvent = output<true>();
  readonly showRecoverPasswordModalEvent = output();

  protected readonly signUpStep = signal<SignUpStep>('LOGGING_IN');
  /**
   * Filled from the cookies or from the server's lookup. `changeUser` and `resetComponent` may
   * leave an old value here, because `continueUsingEmail` overwrites it before it changes the
   * step.
   */
  protected readonly existingUser = signal<WelcomeBackCookie | null>(null);
  protected readonly loadingButtonId = signal('');
  protected readonly signupForm = new FormGroup({
    email: textControl([Validators.required, emailAddress]),
  });
  private readonly socialSignIn = viewChild(SocialSignInComponent);
  private readonly rememberedLogin = viewChild(LoginExistingUserComponent);
  protected readonly page = computed(() => pageOf(this.selectedDoctor(), this.virtualPracticeUsername()));

  constructor() {
    if (this.returnUrl.isOnSignInPage) {
      this.helpers.setMetaTags('Înregistrare | Kelvora', 'Creează un cont nou pe Kelvora');
    }
    explainRefusedLogins('agreementError');
    const remembered = this.helpers.getUserLoginDetailsFromCookies();
    if (remembered) {
      this.existingUser.set(remembered);
      this.signUpStep.set('COOKIES_USER_EXISTS_LOGIN');
      this.track('GoToCookiesUserExistsLogin', remembered.emails![0]!.address);
    }
    // `onLoginFailure` returns the function that stops the listening, so a destroyed panel no
    // longer reacts to failed logins.
    inject(DestroyRef).onDestroy(this.accounts.onLoginFailure((error) => this.explainRefusal(error)));
  }

  /** Called when the dialog closes, so that the next visitor doesn't see an unfinished sign-up or password. */
  resetComponent(): void {
    // The remembered account is still offered at the next opening, so only its login form is
    // cleared and the step stays.
    if (this.signUpStep() === 'COOKIES_USER_EXISTS_LOGIN') return this.rememberedLogin()?.reset();
    this.signUpStep.set('LOGGING_IN');
    this.signupForm.reset();
    this.loadingButtonId.set('');
    this.socialSignIn()?.clearErrors();
  }

  /**
   * Looks the address up and goes to the login if the server returns a user, or to the sign-up if
   * it doesn't. If the lookup fails, the step stays the same and a toast asks the user to try
   * again.
   */
  protected async continueUsingEmail(): Promise<void> {
    // Ignores a second submit while a lookup is running; the `finally` below releases it after
    // success and failure alike.
    if (this.loadingButtonId()) return;
    if (this.signupForm.invalid) {
      showErrors(this.signupForm, this.element);
      return;
    }
    const { email } = this.signupForm.getRawValue();
    this.analytics.logFbLead(email);
    this.track('ContinueUsingEmail', email);
    this.loadingButtonId.set('continue-button');
    try {
      const user = await this.connection.call('getUserByEmail', email);
      // Set before `goTo`, so that the login step finds its account when it renders. This runs for
      // an address without an account too.
      this.existingUser.set(this.helpers.extractWelcomeBackObjectFromUser(user));
      this.track(user ? 'GoToFinalizeUserExistsLogin' : 'GoToFinalizeSignUpEmail', email);
      this.goTo(user ? 'USER_EXISTS_LOGIN' : 'FINALIZE_SIGN_UP_EMAIL');
    } catch {
      this.toasts.error(this.translate.instant('Nu am putut verifica adresa de e-mail. Încearcă din nou.'));
    } finally {
      this.loadingButtonId.set('');
    }
  }

  /**
   * Leaving the step of the remembered account also changes what `resetComponent` does: from now
   * on it clears the whole panel and returns to 'LOGGING_IN'.
   */
  protected changeUser(): void {
    this.signupForm.reset();
    this.goTo('LOGGING_IN');
  }

  /**
   * Handles a failed login from anywhere in the app. Errors that `refusalOf` doesn't recognize are
   * ignored here. A missing agreement continues in this panel, while any other refusal becomes a
   * query parameter of the login page, named after the refusal and set to true.
   */
  private explainRefusal(error: PlatformError): void {
    const refusal = refusalOf(error);
    // A page can contain several login panels: show the error only in the visible panel.
    if (!refusal || !this.element.offsetParent) return;
    if (refusal === 'agreementError') {
      // Stored before the step changes, so that the details are there when the sign-up step
      // renders.
      this.pendingUser.set(error.details);
      this.goTo('FINALIZE_SIGN_UP_SOCIAL');
      return;
    }
    // Keep the `redirect` parameter, which names the page to open after the login.
    void this.router.navigate([{ outlets: { primary: 'login', ...NO_FLOWS } }], {
      queryParams: { [refusal]: true },
      queryParamsHandling: 'merge',
      replaceUrl: this.returnUrl.isOnSignInPage,
    });
  }

  /**
   * The new step's elements exist only after the next render, so the focus has to wait for it. It
   * goes to the first match in document order: an input without the `hidden` attribute, or a
   * button. The injector is passed because event handlers and code after an `await` run outside an
   * injection context.
   */
  private goTo(step: SignUpStep): void {
    this.signUpStep.set(step);
    afterNextRender(() => this.element.querySelector<HTMLElement>('input:not([hidden]), button')?.focus(), {
      injector: this.injector,
    });
  }

  private track(event: string, email: string): void {
    this.analytics.segmentTrack(event, { email });
  }
}
