import { Injectable } from '@angular/core';

/** Sees to it that the welcome dialog shows once after a sign-up. */
@Injectable({ providedIn: 'root' })
export class WelcomeService {
  private wasShown = false;

  showWelcomebackModal(): boolean {
    return !this.wasShown;
  }

  setWelcomebackModalShown(shown: boolean): void {
    this.wasShown = shown;
  }

  resetWelcomeBackModalShown(): void {
    this.wasShown = false;
  }

  /** The page at this address will show the dialog. */
  addWelcomeParameterToStringUrl(url: string): string {
    return `${url}${url.includes('?') ? '&' : '?'}successfulSignup=true`;
  }
}
