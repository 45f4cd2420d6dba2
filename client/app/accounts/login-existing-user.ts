/*
 * Logs a known account in with its password and chooses the page to open afterwards. `login`
 * validates the form, sends the hashed password, waits for the role and then goes back or to the
 * page that `destination` picks. A separate listener, `followUrlParameters`, runs on the logins
 * that `accounts` reports, and acts only if the URL has an `oauth` or `redirect` parameter.
 * `loadingButtonId` doubles as a lock: while it is set, `login` ignores further submits.
 */
import { Location } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { emailAddress, showErrors, textControl } from '@app/kit/form/form-rules';
import { FirstNamePipe } from '@app/pipes/first-name.pipe';
import { MaskEmailPipe } from '@app/pipes/mask-email.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { HelpersService, WelcomeBackCookie } from '@app/services/helpers.service';
import type { SocialProvider } from '@model/contract/accounts';
import type { PlatformError } from '@model/ddp/messages';
import { hashPassword } from '@model/rules/credentials';
import { FormError } from './form-error';
import { SocialSignInComponent } from './social-sign-in';
import { pageOf, requestedPage, ReturnUrl } from './return-url';

/**
 * Maps the server's reasons to the messages for the user. `login` shows a reason that isn't listed
 * here as it came.
 */
const loginErrors: Record<string, string> = {
  'User not found': 'Utilizatorul nu există',
  'Incorrect password': 'Parola nu este corectă',
  'User has no password set': 'Utilizatorul nu are parola setată',
};

@Component({
  selector: 'login-existing-user',
  templateUrl: './login-existing-user.html',
  styleUrl: './sign-in.css',
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    TranslatePipe,
    FirstNamePipe,
    MaskEmailPipe,
    ProfilePicturePipe,
    DoctorPortrait,
    FormField,
    FormError,
    SocialSignInComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoginExistingUserComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly location = inject(Location);
  private readonly returnUrl = inject(ReturnUrl);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly user = input.required<WelcomeBackCookie>();
  /** True for an account remembered from an earlier login, false for a newly entered e-mail address. */
  readonly userFromCookies = input.required<boolean>();
  /** The path of the doctor's or practice's page where the user opened the login. */
  readonly page = input<string>();

  readonly onChangeUserEvent = output();
  readonly hideModalEvent = output<true>();
  readonly showRecoverPasswordModalEvent = output();

  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });
  private readonly redirectPath = computed(() => requestedPage(this.query()));
  /**
   * Starts as true if a requested page led to this login. `clearError` turns it off, and it stays
   * off until `redirectPath` changes, when it is worked out again.
   */
  protected readonly explainsLogin = linkedSignal(() => !!this.redirectPath());
  protected readonly error = signal('');
  protected readonly loadingButtonId = signal('');

  /**
   * An account without addresses gives '', so the form then starts with an empty e-mail field.
   */
  protected readonly email = computed(() => this.user().emails?.[0]?.address ?? '');
  /**
   * Undefined for an account that logs in with a password. Any other type is put in lower case, so
   * 'GOOGLE' would become 'google'.
   */
  protected readonly provider = computed(() => {
    const { accountType } = this.user();
    return accountType === 'EMAIL' ? undefined : (accountType.toLowerCase() as SocialProvider);
  });
  /**
   * A change of address builds a new form, so a password typed for one account doesn't carry over
   * to another. A new `user` object with the same address keeps the form, because the value of
   * `email()` is unchanged.
   */
  protected readonly loginForm = computed(
    () =>
      new FormGroup({
        email: textControl([Validators.required, emailAddress], this.email()),
        password: textControl(Validators.required),
      }),
  );

  constructor() {
    if (this.returnUrl.isOnSignInPage) {
      inject(HelpersService).setMetaTags(
        'Login | Kelvora',
        'Te poți autentifica pe Kelvora cu ajutorul credențialelor tale sau direct, prin Facebook sau Google',
      );
    }
    // `onLogin` returns the function that removes the listener, so it is handed straight to
    // `onDestroy`. Without it, a destroyed login would still navigate.
    inject(DestroyRef).onDestroy(this.accounts.onLogin(() => this.followUrlParameters()));
  }

  reset(): void {
    this.loginForm().reset();
    this.error.set('');
    this.loadingButtonId.set('');
  }

  protected clearError(): void {
    this.error.set('');
    this.explainsLogin.set(false);
  }

  protected async login(): Promise<void> {
    if (this.loadingButtonId()) return;
    const { email, password } = this.loginForm().controls;
    this.analytics.logToGoogleAnalytics(
      'ContinueUsingEmail',
      analyticsAction`email: ${{ email: email.value }}`,
    );
    this.analytics.segmentTrack('ContinueUsingEmail', { email: email.value });
    if (this.loginForm().invalid) {
      this.error.set(email.invalid ? 'Trebuie să introduci adresa de e-mail' : 'Trebuie să introduci parola');
      return showErrors(this.loginForm(), this.element);
    }
    this.loadingButtonId.set('patient-login');
    try {
      await this.accounts.loginWithPassword(email.value, hashPassword(password.value));
      // `destination` picks the start page by role, so it mustn't run before the role is known. A
      // failure while waiting is reported like a failed login.
      await this.returnUrl.whenRoleIsKnown();
    } catch (error) {
      // An error without a reason leaves the message empty.
      const { reason = '' } = error as PlatformError;
      this.error.set(loginErrors[reason] ?? reason);
      return;
    } finally {
      // Runs after the `return` in the `catch` too, so a failed login can be tried again.
      this.loadingButtonId.set('');
    }
    this.analytics.segmentTrack('Login', { type: 'password' });
    // Don't navigate if the login is no longer visible.
    if (!this.element.offsetParent) return;
    // Takes precedence over `destination`: the user returns to the previous history entry,
    // whatever their role.
    if (this.query().get('goBackAfterLogin')) {
      this.location.back();
      return;
    }
    void this.returnUrl.goTo(this.destination());
    this.hideModalEvent.emit(true);
  }

  /**
   * The first match wins: the requested page, then the role, then the place where the login was
   * opened. For example, a doctor who was sent here from a requested page returns to it, but
   * without one goes to '/conversations' even if `page` is set. For other users away from the
   * sign-in page, `page` is used, or the doctors' overview if it is undefined.
   */
  private destination(): string {
    const refused = this.redirectPath();
    if (refused) return refused;
    const role = this.accounts.role();
    if (role === 'doctor') return '/conversations';
    if (role === 'admin') return '/control-panel';
    return this.returnUrl.isOnSignInPage
      ? this.returnUrl.urlAfterLogin()
      : (this.page() ?? '/doctors/overview');
  }

  /**
   * Completes a login that the URL describes, such as one that returns from a social provider with
   * `oauth` set. A URL with neither parameter is left to `login`, which navigates by itself.
   */
  private followUrlParameters(): void {
    const query = this.query();
    const oauth = query.get('oauth');
    if (!oauth && !query.get('redirect')) return;
    if (oauth) this.analytics.segmentTrack('Login', { type: oauth });
    // Without `oauth` this is falsy and `urlAfterLogin` decides. The same happens if `pageOf`
    // yields nothing for the two parameters.
    const page = oauth && pageOf(query.get('selectedDoctor'), query.get('virtualPracticeUsername'));
    void this.returnUrl.goTo(page || this.returnUrl.urlAfterLogin());
  }
}
