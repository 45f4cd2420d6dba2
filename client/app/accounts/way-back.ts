import { inject, Injectable } from '@angular/core';
import { ParamMap, Router } from '@angular/router';
import { Accounts } from '@app/platform/accounts';
import { RouterExtService } from '@app/services/router-ext.service';
import { WelcomeService } from '@app/services/welcome.service';

const SIGN_IN_PAGE = /^\/(login|signup)/;
/** A mailed link works once. */
const MAILED_LINK = /^\/(reset-password|verify-mail)/;
/** The second segment names the practice through which the visitor came. */
const DOCTOR_OF_PRACTICE = /^\/doctors\/[^/]+\/([^/]+)$/;

/** The page of the practice or of the doctor from which somebody signs in. */
export function pageOf(
  selectedDoctor: string | null | undefined,
  virtualPracticeUsername: string | null | undefined,
): string | undefined {
  if (virtualPracticeUsername) return `/dr/${virtualPracticeUsername}`;
  return selectedDoctor ? `/doctors/${selectedDoctor}` : undefined;
}

/** The page that was refused to a signed-out visitor, as the sign-in page's address names it. */
export function refusedPage(query: ParamMap): string | undefined {
  const refused = query.get('redirect');
  return refused ? `/${refused.split('?')[0]}` : undefined;
}

/** Takes people back to where they were before they signed in. */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly accounts = inject(Accounts);
  private readonly router = inject(Router);
  private readonly routerExt = inject(RouterExtService);
  private readonly welcome = inject(WelcomeService);

  /** The sign-in stands on a page of its own, not in a dialog over another one. */
  get isOnPage(): boolean {
    return SIGN_IN_PAGE.test(this.router.url);
  }

  /** The page that wanted a login, or else the one seen last. */
  afterLogin(): string {
    return this.refusedPage() ?? this.previousPage();
  }

  /** Leaves the sign-in. Its own page is none that anybody wants to come back to. */
  async goTo(address: string): Promise<void> {
    await this.router.navigateByUrl(address, { replaceUrl: this.isOnPage });
  }

  /** The sign-in pages have nothing for somebody who is signed in. */
  leaveIfSignedIn(): void {
    if (this.accounts.userId()) void this.goTo(this.refusedPage() ?? '/profile');
  }

  /** The new user is welcomed there. */
  async afterSignUp(): Promise<void> {
    this.welcome.resetWelcomeBackModalShown();
    if (this.isOnPage) {
      return this.goTo(this.welcome.addWelcomeParameterToStringUrl(this.previousPage()));
    }
    await this.router.navigate([{ outlets: { needToLogin: null } }], {
      queryParams: { successfulSignup: true },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  private refusedPage(): string | undefined {
    return refusedPage(this.router.parseUrl(this.router.url).queryParamMap);
  }

  private previousPage(): string {
    const previous = this.routerExt.getPreviousUrl() ?? '/';
    if (MAILED_LINK.test(previous)) return '/';
    return previous.replace(DOCTOR_OF_PRACTICE, '/dr/$1');
  }
}
