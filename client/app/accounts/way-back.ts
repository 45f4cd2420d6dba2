import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { RouterExtService } from '@app/services/router-ext.service';
import { WelcomeService } from '@app/services/welcome.service';

const SIGN_IN_PAGE = /^\/(login|signup)/;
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

/** Takes people back to where they were before they signed in. */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly router = inject(Router);
  private readonly routerExt = inject(RouterExtService);
  private readonly welcome = inject(WelcomeService);

  /** The sign-in stands on a page of its own, not in a dialog over another one. */
  get isOnPage(): boolean {
    return SIGN_IN_PAGE.test(this.router.url);
  }

  /** The page that was refused to a signed-out visitor, or else the one seen last. */
  afterLogin(): string {
    const refused = this.router.parseUrl(this.router.url).queryParamMap.get('redirect');
    return refused ? `/${refused.split('?')[0]}` : this.previousPage();
  }

  /** The new user is welcomed there. */
  async afterSignUp(): Promise<void> {
    this.welcome.resetWelcomeBackModalShown();
    if (this.isOnPage) {
      await this.router.navigateByUrl(this.welcome.addWelcomeParameterToStringUrl(this.previousPage()));
      return;
    }
    await this.router.navigate([{ outlets: { needToLogin: null } }], {
      queryParams: { successfulSignup: true },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  private previousPage(): string {
    const previous = this.routerExt.getPreviousUrl() ?? '/';
    if (previous.startsWith('/reset-password')) return '/';
    return previous.replace(DOCTOR_OF_PRACTICE, '/dr/$1');
  }
}
