/*
 * Offers a login button for each social provider, or for a single one if `only` is set. A click
 * claims `loadingButtonId`, which is shared with the parent, so that one login runs at a time, and
 * then hands over to `Accounts.loginWithSocial`. The outcome depends on whether the buttons are
 * still visible: if so, the component emits `signedIn` or shows the error under the button;
 * otherwise a toast informs the user.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { BreakpointService } from '@app/kit/breakpoint.service';
import type { SocialProvider } from '@model/contract/accounts';
import type { PlatformError } from '@model/ddp/messages';
import { absoluteUrl } from '@model/deployment';
import { refusalOf, socialLoginErrorToast } from './refused-logins';
import { ReturnUrl } from './return-url';

/**
 * `id` also serves as the icon's class, the key in `errors` and the start of the button's id.
 */
interface ProviderButton {
  id: SocialProvider;
  text: string;
  event: string;
  requestPermissions: readonly string[];
}

const providers: readonly ProviderButton[] = [
  {
    id: 'facebook',
    text: 'Continuă cu Facebook',
    event: 'FacebookLoginClick',
    requestPermissions: ['public_profile', 'email'],
  },
  {
    id: 'google',
    text: 'Continuă cu Google',
    event: 'GoogleLoginClick',
    requestPermissions: ['profile', 'email'],
  },
  {
    id: 'apple',
    text: 'Continuă cu Apple',
    event: 'AppleLoginClick',
    requestPermissions: ['name', 'email'],
  },
];

@Component({
  selector: 'social-sign-in',
  template: `
    @for (provider of offered(); track provider.id) {
      <button
        type="button"
        class="ui basic fluid button"
        [id]="buttonId(provider)"
        [busy]="loadingButtonId() === buttonId(provider)"
        [class.disabled]="loadingButtonId()"
        (click)="signIn(provider)"
      >
        <i class="{{ provider.id }} icon" aria-hidden="true"></i>
        {{ provider.text | i18n }}
      </button>
      @if (errors()[provider.id]; as error) {
        <div class="ui error message" role="alert">
          @if (purpose() === 'login' && provider.id !== 'apple') {
            <div class="header">{{ error | i18n }}</div>
          } @else {
            <div class="header">{{ 'Eroare autentificare' | i18n }}</div>
            <p>{{ error | i18n }}</p>
          }
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.75rem;
    }
    .ui.message {
      margin: 0;
    }
  `,
  imports: [BusyDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SocialSignInComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly isMobile = inject(BreakpointService).isMobile;
  private readonly returnUrl = inject(ReturnUrl);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly showError = socialLoginErrorToast();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly purpose = input.required<'signup' | 'login'>();
  readonly only = input<SocialProvider>();
  /** The path of the doctor's or practice's page where the user opened the login. */
  readonly page = input<string>();
  /**
   * The id of the busy button, or an empty string if there is none. The parent can set it too, and
   * any other value blocks these buttons.
   */
  readonly loadingButtonId = model.required<string>();
  readonly signedIn = output();

  protected readonly offered = computed(() =>
    this.only() ? providers.filter(({ id }) => id === this.only()) : providers,
  );
  protected readonly errors = signal<Partial<Record<SocialProvider, string>>>({});

  clearErrors(): void {
    this.errors.set({});
  }

  /**
   * The purpose keeps the ids of a login and a sign-up form apart, for example `google-login` and
   * `google-signup`.
   */
  protected buttonId({ id }: ProviderButton): string {
    return `${id}-${this.purpose()}`;
  }

  protected async signIn(provider: ProviderButton): Promise<void> {
    // The `disabled` class alone does not stop a click made with the keyboard.
    if (this.loadingButtonId()) return;
    this.loadingButtonId.set(this.buttonId(provider));
    if (provider.id !== 'apple') this.analytics.logToGoogleAnalytics(provider.event, analyticsAction``);
    this.analytics.segmentTrack(provider.event, {});

    // On phones, the website redirects to the login of Facebook, Google or Apple instead of opening a popup.
    const isMobileWeb = this.isMobile() && !window.cordova;
    try {
      // A given `page` takes precedence over the page that `ReturnUrl` would open.
      await this.accounts.loginWithSocial(provider.id, {
        requestPermissions: provider.requestPermissions,
        redirectUrl: isMobileWeb ? absoluteUrl(this.page() ?? this.returnUrl.urlAfterLogin()) : undefined,
      });
      // With the buttons hidden, the parent is not told to act on a login that the user has
      // already put away.
      if (this.isShown) this.signedIn.emit();
      else this.toasts.success(this.translate.instant('Te-ai conectat la contul tău'));
    } catch (error) {
      this.explain(error as PlatformError, provider);
    } finally {
      if (this.isShown) this.loadingButtonId.set('');
    }
  }

  private explain(error: PlatformError, { id }: ProviderButton): void {
    // The user may have logged in with a password meanwhile.
    if (this.accounts.userId()) return;
    const text = error.reason ?? error.message;
    // Creates a new object, because a signal does not notify its readers when it gets the same
    // reference back. Errors of the other providers are kept.
    if (this.isShown) return this.errors.update((errors) => ({ ...errors, [id]: text }));
    // For example, 'Missing name field' becomes `nameError`, whose text includes the support
    // address. An error without such a mapping is shown with its own text.
    const refusal = refusalOf(error);
    if (refusal) this.showError(refusal);
    else this.toasts.error(this.translate.instant(text), this.translate.instant('Eroare autentificare'));
  }

  /**
   * `offsetParent` is null if the element or an ancestor has `display: none`, or if it is no
   * longer in the document. It is also null for `position: fixed`, so the host must not be styled
   * that way.
   */
  private get isShown(): boolean {
    return !!this.element.offsetParent;
  }
}
