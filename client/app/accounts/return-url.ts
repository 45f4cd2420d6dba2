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
/** A mailed link works once. */
const MAILED_LINK = /^\/(reset-password|verify-mail)/;
/** The second segment may name the practice through which the visitor came: a doctor's written-out name has hyphens. */
const DOCTOR_OF_PRACTICE = /^\/doctors\/[^/]+\/([\w.]+)(?=\?|$)/;
const practiceOr = (page: string): string => page.replace(DOCTOR_OF_PRACTICE, '/dr/$1');

/** The page of the practice or of the doctor from which somebody signs in. */
export function pageOf(
  selectedDoctor: string | null | undefined,
  virtualPracticeUsername: string | null | undefined,
): string | undefined {
  if (virtualPracticeUsername) return `/dr/${virtualPracticeUsername}`;
  return selectedDoctor ? `/doctors/${selectedDoctor}` : undefined;
}

/** The page that was refused to a signed-out visitor, as the sign-in page's address names it. */
export function requestedPage(query: ParamMap): string | undefined {
  const refused = query.get('redirect');
  return refused ? `/${refused.split('?')[0]}` : undefined;
}

/** Takes people back to where they were before they signed in. */
@Injectable({ providedIn: 'root' })
export class ReturnUrl {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly routerExt = inject(RouterExtService);
  private readonly welcome = inject(WelcomeService);
  private readonly path = currentPath();
  /** A login has yet to learn where it leads. */
  private readonly isWaiting = signal(false);

  /** The sign-in stands on a page of its own, not in a dialog over another one. */
  get isOnPage(): boolean {
    return SIGN_IN_PAGE.test(this.router.url);
  }

  /** Where a login leads hangs on the role, which may come only with the user's whole record. */
  async whenRoleIsKnown(): Promise<void> {
    if (this.accounts.role()) return;
    this.isWaiting.set(true);
    const record = this.connection.subscribe('user');
    const isKnown = () => !!this.accounts.role() || record.ready() || record.isRefused();
    await new Promise<void>((resolve) => onFirstValue(isKnown, () => resolve(), this.injector));
    record.stop();
    this.isWaiting.set(false);
  }

  /** The page that wanted a login, or else the one seen last. */
  afterLogin(): string {
    return this.refusedPage() ?? practiceOr(this.previousPage());
  }

  /** Leaves the sign-in. Over the very page that it leads to, there is only its dialog to close. */
  async goTo(address: string): Promise<void> {
    if (address === this.path()) return;
    await this.router.navigateByUrl(address, { replaceUrl: this.isOnPassingPage });
  }

  /** For a login that doesn't know its own way: it stays where it was made, if that is a page to stay on. */
  leavePassingPage(): void {
    if (this.isOnPassingPage && !this.router.currentNavigation()) void this.goTo(this.afterLogin());
  }

  /** The sign-in pages have nothing for somebody who is signed in, maybe only since then and in another tab. */
  leaveOnceSignedIn(): void {
    const isIn = () => !this.isWaiting() && !!this.accounts.userId();
    navigateWhen(isIn, () => this.goTo(this.refusedPage() ?? '/profile'));
  }

  /** The new user is welcomed there, or on the page to which they have gone on in the meantime. */
  async afterSignUp(): Promise<void> {
    this.welcome.resetWelcomeBackModalShown();
    if (this.isOnPassingPage) {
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

  /** Nobody who has signed in wants to stay there, or to come back. */
  private get isOnPassingPage(): boolean {
    return this.isOnPage || MAILED_LINK.test(this.router.url);
  }

  private refusedPage(): string | undefined {
    return requestedPage(this.router.parseUrl(this.router.url).queryParamMap);
  }

  private previousPage(): string {
    const previous = this.routerExt.getPreviousUrl() ?? '/';
    return MAILED_LINK.test(previous) ? '/' : previous;
  }
}
