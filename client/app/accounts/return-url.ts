import { inject, Injectable, Injector, signal } from '@angular/core';
import { ParamMap, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { currentPath } from '@app/services/current-path';
import { NO_FLOWS } from '@app/services/flow-outlets';
import { navigateWhen } from '@app/services/navigate-when';
import { RouterExtService } from '@app/services/router-ext.service';
import { WelcomeService } from '@app/services/welcome.service';

const SIGN_IN_PAGE = /^\/(login|signup)/;
const MAILED_LINK = /^\/(reset-password|verify-mail)/;
/** Matches /doctors/<id>/<practice>, but not /doctors/<id>/<doctor-name>, which contains hyphens. */
const DOCTOR_OF_PRACTICE = /^\/doctors\/[^/]+\/([\w.]+)(?=\?|$)/;
const practiceOr = (page: string): string => page.replace(DOCTOR_OF_PRACTICE, '/dr/$1');

/** Returns the path of the doctor's or practice's page where the user opened the login. */
export function pageOf(
  selectedDoctor: string | null | undefined,
  virtualPracticeUsername: string | null | undefined,
): string | undefined {
  if (virtualPracticeUsername) return `/dr/${virtualPracticeUsername}`;
  return selectedDoctor ? `/doctors/${selectedDoctor}` : undefined;
}

/**
 * Returns the URL of the page that required a login. The query could contain a login token, so only the order id of a
 * card payment is left in the URL.
 */
export function requestedPage(query: ParamMap): string | undefined {
  const [page] = /^[^?]+(\?orderId=[^&#]*)?/.exec(query.get('redirect') ?? '') ?? [];
  return page && `/${page}`;
}

@Injectable({ providedIn: 'root' })
export class ReturnUrl {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly routerExt = inject(RouterExtService);
  private readonly welcome = inject(WelcomeService);
  private readonly path = currentPath();
  private readonly isLoadingRole = signal(false);

  get isOnSignInPage(): boolean {
    return SIGN_IN_PAGE.test(this.router.url);
  }

  async whenRoleIsKnown(): Promise<void> {
    if (this.accounts.role()) return;
    this.isLoadingRole.set(true);
    const record = this.connection.subscribe('user');
    const isKnown = () => !!this.accounts.role() || record.ready() || record.isRefused();
    await new Promise<void>((resolve) => onFirstValue(isKnown, () => resolve(), this.injector));
    record.stop();
    this.isLoadingRole.set(false);
  }

  urlAfterLogin(): string {
    return this.requestedPageInUrl() ?? practiceOr(this.previousPage());
  }

  async goTo(address: string): Promise<void> {
    // The path of a doctor's page may also contain the doctor's name.
    if (`${this.path()}/`.startsWith(`${address}/`)) return;
    await this.router.navigateByUrl(address, { replaceUrl: this.isOnTemporaryPage });
  }

  /** After a login, leaves pages that signed-in users don't need, such as the login page. */
  leaveTemporaryPage(): void {
    if (this.isOnTemporaryPage && !this.router.currentNavigation()) void this.goTo(this.urlAfterLogin());
  }

  leaveOnceSignedIn(): void {
    const isIn = () => !this.isLoadingRole() && !!this.accounts.userId();
    navigateWhen(isIn, () => this.goTo(this.requestedPageInUrl() ?? '/profile'));
  }

  /** Adds `successfulSignup` to the URL, which opens the welcome dialog. */
  async openPageAfterSignUp(): Promise<void> {
    this.welcome.resetWelcomeBackModalShown();
    this.welcome.isWelcoming.set(true);
    if (this.isOnTemporaryPage) {
      const previous = this.previousPage();
      const page = this.router.url.startsWith('/login') ? previous : practiceOr(previous);
      return this.goTo(this.welcome.addWelcomeParameterToStringUrl(page));
    }
    await this.router.navigate([{ outlets: NO_FLOWS }], {
      queryParams: { successfulSignup: true },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  private get isOnTemporaryPage(): boolean {
    return this.isOnSignInPage || MAILED_LINK.test(this.router.url);
  }

  private requestedPageInUrl(): string | undefined {
    return requestedPage(this.router.parseUrl(this.router.url).queryParamMap);
  }

  private previousPage(): string {
    const previous = this.routerExt.getPreviousUrl() ?? '/';
    return MAILED_LINK.test(previous) ? '/' : previous;
  }
}
