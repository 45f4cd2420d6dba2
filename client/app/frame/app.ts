/*
 * Runs the root component around the router outlets: it reacts to logins, logouts, navigations and
 * query parameters, and computes what is shown beside the open screen. The constructor connects
 * everything once, and later work happens in its callbacks and effects. A changed user record
 * passes through `followUser`, which sets the language, the feature-flag attributes and the
 * maintenance watch. A logout leaves a mark in `hasLoggedOut`, and the next navigation that passes
 * its guards uses it up and may close the open screens. `screenState`, shared with the start-up
 * code, becomes 'there' when a screen activates and 'coming' when those screens are closed.
 */
import { Location } from '@angular/common';
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  Injector,
  signal,
  untracked,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  ActivatedRoute,
  GuardsCheckEnd,
  NavigationEnd,
  ParamMap,
  Router,
  RouterOutlet,
} from '@angular/router';
import { followPageTranslation } from '@app/i18n/page-translation';
import { isLanguage, LANGUAGE_KEY, RO, storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { LoadFailure } from '@app/kit/load-failure';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';
import { ToastList } from '@app/kit/toast/toast-list';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage } from '@app/data/browser-storage';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { AnalyticsService } from '@app/services/analytics.service';
import { currentPath } from '@app/services/current-path';
import { ExistingUserService } from '@app/services/existing-user.service';
import { featureFlag } from '@app/services/feature-flag';
import { FeatureFlagClientService } from './feature-flag-client.service';
import { HelpersService } from '@app/services/helpers.service';
import { updateScrollPadding } from './scroll-padding';
import { ignoreDoubleClicks } from './double-clicks';
import { recoverLostFocus } from './recover-lost-focus';
import { navigateWhen } from '@app/services/navigate-when';
import { RouterExtService } from '@app/services/router-ext.service';
import { SeoService } from './seo.service';
import { SOURCE, sourceKeeper } from '@app/services/source-keeper';
import { WelcomeService } from '@app/services/welcome.service';
import type { PlatformError } from '@model/ddp/messages';
import type { User } from '@model/records/user';
import { filter } from 'rxjs';
import { ConsentBannerComponent } from './consent-banner';
import { cachedForUser } from '@app/services/cached-for-user';
import { needsLogin } from './guards/auth.guard';
import { MainMenuComponent } from './main-menu/main-menu';
import { MaintenanceDimmer } from './maintenance-dimmer';
import { screenState } from './start-up/load-recovery';
import { removePrerenderedPage } from './start-up/prerendered-page';
import { focusScreenHeading, startScreensAtHeading } from './screen-heading';
import { WelcomeComponent } from './welcome';

/**
 * The anchors make this test the whole URL: `/dr/ana.pop_1` matches, and so does `/dr/` alone, but
 * `/dr/ana/x` doesn't, because a slash isn't among the allowed characters.
 */
const PRACTICE_PAGE = /^\/dr\/[a-zA-Z0-9_.]*$/;

/**
 * 'account-sms' counts only together with a phone number: a user with just that option and no
 * phone gets false here, and so does a user without any stored options.
 */
const hasAtLeastOneAccountNotifActive = ({ marketingCommunicationOptions, patientProfile }: User): boolean =>
  !!marketingCommunicationOptions?.includes('account') ||
  (!!marketingCommunicationOptions?.includes('account-sms') && !!patientProfile?.phone);

@Component({
  selector: 'app',
  templateUrl: './app.html',
  styles: `
    .skip-menu {
      position: fixed;
      top: 0.5rem;
      left: 0.5rem;
      z-index: 102;
    }
    main {
      display: flow-root;
    }
    .skip-menu:not(:focus) {
      clip-path: inset(50%);
    }
  `,
  imports: [
    RouterOutlet,
    TranslatePipe,
    ToastList,
    LoadFailure,
    MainMenuComponent,
    ConsentBannerComponent,
    MaintenanceDimmer,
    WelcomeComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AppComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly helpers = inject(HelpersService);
  private readonly seo = inject(SeoService);
  private readonly existingUser = inject(ExistingUserService);
  private readonly welcome = inject(WelcomeService);
  private readonly featureFlagClient = inject(FeatureFlagClientService);
  private readonly saveSource = sourceKeeper();
  protected readonly topmostDialog = inject(OpenDialogs).topmost;
  protected readonly skipMenu = () => focusScreenHeading(this.injector);
  protected readonly welcomes = signal(0);
  private readonly outlets = viewChildren(RouterOutlet);
  /**
   * Set by a logout and cleared by the next navigation that passes its guards, so
   * `closePrivateScreens` acts at most once per logout.
   */
  private hasLoggedOut = false;

  /**
   * Without a loaded user this returns the empty user value instead of false, so "not known yet"
   * stays distinct from "not a doctor".
   */
  protected readonly isDoctor = cachedForUser('doctor', () => {
    const user = this.accounts.loadedUser();
    return user && !!user.doctorProfile;
  });
  /**
   * Impersonation is checked first, so an administrator in somebody else's account can't change
   * that person's consent here. Users with neither a patient nor a doctor profile don't get the
   * banner either.
   */
  protected readonly showsConsentBanner = cachedForUser('consent-banner', () => {
    if (this.accounts.isImpersonating()) return false;
    const user = this.accounts.loadedUser();
    return user && !!(user.patientProfile ?? user.doctorProfile) && !hasAtLeastOneAccountNotifActive(user);
  });

  private readonly path = currentPath();
  /**
   * Turned on by the first user that `followUser` receives, and not turned off again at logout.
   */
  private readonly watchesMaintenance = signal(false);
  private readonly maintenanceFlag = featureFlag('maintenanceFlag', this.watchesMaintenance);
  protected readonly isUnderMaintenance = computed(() => {
    // A running video call goes on during maintenance.
    if (this.accounts.isImpersonating() || this.path().startsWith('/video-meeting/')) return false;
    // A visitor without a user ID counts as known. A signed-in user whose role hasn't arrived yet
    // doesn't, so an administrator isn't shown the maintenance state while the role is loading.
    const isRoleKnown = !this.accounts.userId() || !!this.accounts.role();
    return !!this.maintenanceFlag() && isRoleKnown && this.accounts.role() !== 'admin';
  });

  constructor() {
    // Create this service before the first navigation, because it records the visited URLs.
    inject(RouterExtService);
    startScreensAtHeading();
    recoverLostFocus();
    ignoreDoubleClicks();
    updateScrollPadding();
    followPageTranslation();
    inject(AnalyticsService).logFbPageView(inject(Location).path());

    // Read `lang` now, because a redirect to the login removes the parameter.
    this.keepLanguage(new URLSearchParams(location.search).get('lang'));
    subscribeTo('user', () => (this.accounts.userId() ? [] : null));
    this.accounts.onLogin(() => this.greet());
    this.accounts.onLogin(() => this.focusHeadingAfterLogin());
    this.accounts.onLogout(() => {
      this.helpers.unregisterOneSignalTags();
      window.analytics?.reset();
      this.existingUser.reset();
      this.useLanguage();
      this.hasLoggedOut = true;
    });
    // Only `user()` may trigger this effect. Without `untracked`, signals read inside
    // `followUser`, such as `loadedUser()`, would become triggers too.
    effect(() => {
      const user = this.accounts.user();
      if (user) untracked(() => this.followUser(user));
    });
    navigateWhen(
      // Wait until the current page is open, so that the login can return to this page.
      () => !!this.router.lastSuccessfulNavigation() && this.accounts.pageLoadLoginError(),
      (error) => this.explainFailedLogin(error),
    );
    // At this event the guards have agreed, but the router still holds the state of the page being
    // left. A navigation that a guard refuses leaves the old screens open.
    this.router.events
      .pipe(
        filter((event) => event instanceof GuardsCheckEnd && event.shouldActivate),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.closePrivateScreens());
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(),
      )
      .subscribe(({ urlAfterRedirects }) => this.markForSearchEngines(urlAfterRedirects));
    const { queryParamMap } = inject(ActivatedRoute);
    queryParamMap.pipe(takeUntilDestroyed()).subscribe((query) => this.readQuery(query));
    // The effect below needs the query as a signal, so that it runs again when either the query or
    // a signal behind the welcome check changes.
    const query = toSignal(queryParamMap);
    effect(() => {
      if (!query()?.get('successfulSignup') || !this.welcome.showWelcomebackModal()) return;
      this.welcome.setWelcomebackModalShown(true);
      // A counter changes its value with every welcome, whereas a flag that is already true would
      // notify nobody the second time.
      this.welcomes.update((count) => count + 1);
    });
  }

  protected readonly screenState = screenState;
  protected readonly reload = () => location.reload();

  protected onActivate(screen: unknown): void {
    // Compare before setting 'there' on the next line, otherwise the removal would never be
    // scheduled. It waits for the next render, so that the new screen is drawn before the
    // prerendered page goes.
    if (screenState() !== 'there') afterNextRender(removePrerenderedPage, { injector: this.injector });
    screenState.set('there');
    // The outlet can hand over any screen, so the cast promises nothing: screens without
    // `onDoctorIdLoad` are skipped by the optional call below.
    const { onDoctorIdLoad } = screen as Partial<{
      onDoctorIdLoad: { subscribe(next: (id?: string) => void): void };
    }>;
    onDoctorIdLoad?.subscribe((id) => {
      if (id) this.seo.addLinkForCanonicalURL(`/doctors/${id}`);
    });
  }

  private closePrivateScreens(): void {
    if (!this.hasLoggedOut) return;
    // Clear the mark before the check: leaving a public page uses it up too, so a later navigation
    // doesn't close screens because of an old logout.
    this.hasLoggedOut = false;
    if (!needsLogin(this.router.routerState.snapshot)) return;
    // Deactivating destroys the screens now instead of when the next page is ready, so private
    // content doesn't stay visible while that page loads.
    this.outlets().forEach((outlet) => outlet.deactivate());
    screenState.set('coming');
  }

  private markForSearchEngines(url: string): void {
    if (PRACTICE_PAGE.test(url)) return;
    this.seo.removeLinkForCanonicalURL();
    this.seo.addNoIndexTag();
  }

  /** Focuses the heading after a login in a dialog, because the clicked button may have disappeared. */
  private focusHeadingAfterLogin(): void {
    if (!this.topmostDialog()) return;
    // Waits for both conditions, because a login can close the dialog and also start a navigation,
    // and the heading should be that of the page that finally stays.
    onFirstValue(
      () => !this.topmostDialog() && !this.router.currentNavigation(),
      () => focusScreenHeading(this.injector, null, { preventScroll: true }),
      this.injector,
    );
  }

  private greet(): void {
    this.helpers.saveUserEnv();
    this.helpers.registerOneSignalTags();
    this.helpers.saveSearchHistory();
    // The user ID is read after the five seconds and after `getUserEnv`, so the call carries the
    // ID valid at that moment, not the one from the login.
    setTimeout(async () => {
      const env = await this.helpers.getUserEnv();
      this.connection.callUnlessImpersonating('isUserAuthenticated', this.accounts.userId(), env);
    }, 5000);
  }

  private followUser(user: User): void {
    this.watchesMaintenance.set(true);
    this.useLanguage();
    this.existingUser.setUser(user);
    this.helpers.saveUserLoginDetails(user);
    this.featureFlagClient.setAttributes(user._id);
  }

  private async explainFailedLogin(error: PlatformError): Promise<void> {
    // Clear the error first: it is the condition that `navigateWhen` watches, so a handled error
    // must not remain set during the navigations below.
    this.accounts.pageLoadLoginError.set(undefined);
    // Keep the `redirect` parameter, which names the page to open after the login.
    const queryParamsHandling = 'merge';
    if (error.error === 'Dr login forbidden') {
      void this.router.navigate(['/login'], {
        queryParams: { drServiceLoginError: true },
        queryParamsHandling,
      });
    } else if (error.error === 'Missing name field') {
      void this.router.navigate(['/login'], { queryParams: { nameError: true }, queryParamsHandling });
    } else if (error.reason === 'Social Login. Terms Agreement Error.') {
      // Store the details before navigating, so that they are already there when the signup page
      // opens.
      this.existingUser.set(error.details);
      void this.router.navigate(['/signup']);
    } else {
      // `instant` answers synchronously, so the translations have to be loaded before it is
      // called.
      await this.translate.loadAll();
      this.toasts.error(this.translate.instant(error.reason ?? 'Eroare autentificare'));
    }
  }

  private readQuery(query: ParamMap): void {
    // The language must be stored before `useLanguage` runs, because that method reads it back
    // through `storedLanguage`.
    this.keepLanguage(query.get('lang'));
    this.keepSource(query.get('source'));
    this.useLanguage();
  }

  private keepLanguage(asked: string | null): void {
    // A missing or unsupported value leaves the earlier choice in place.
    if (isLanguage(asked)) safeLocalStorage.set(LANGUAGE_KEY, asked);
  }

  /** Doctors and administrators work in Romanian. */
  private useLanguage(): void {
    const user = this.accounts.loadedUser();
    // The patient profile decides: a user with both a patient and a doctor profile gets the stored
    // language, as does a visitor who isn't logged in.
    void this.translate.use(user && !user.patientProfile ? RO : storedLanguage());
  }

  private keepSource(added: string | null): void {
    const stored = safeLocalStorage.get(SOURCE) ?? '';
    if (!stored && !added) return;
    // Removes bracketed parts of exactly 29 characters, then splits at commas and spaces. For
    // example, stored `a, n/a,b` with `a` added becomes `a`, `b`, `a`, and the set below reduces
    // that to `a,b`, keeping first positions.
    const sources = stored
      .replace(/\[.{29}\]/g, '')
      .split(/[, ]+/)
      .filter((source) => source && source !== 'n/a');
    if (added) sources.push(added);
    const list = [...new Set(sources)].join(',');
    // Also runs when nothing was added, so an existing list is saved again in its tidied form.
    this.saveSource(list);
  }
}
