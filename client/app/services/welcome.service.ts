import { Injectable, signal } from '@angular/core';

/** Sees to it that the welcome dialog shows once after a sign-up. */
@Injectable({ providedIn: 'root' })
export class WelcomeService {
  private readonly wasShown = signal(false);
  /** Somebody has just signed up, and has yet to close the dialog. */
  readonly isWelcoming = signal(false);

  showWelcomebackModal(): boolean {
    return !this.wasShown();
  }

  setWelcomebackModalShown(shown: boolean): void {
    this.wasShown.set(shown);
  }

  resetWelcomeBackModalShown(): void {
    this.wasShown.set(false);
    this.isWelcoming.set(true);
  }

  /** The page at this address will show the dialog. */
  addWelcomeParameterToStringUrl(url: string): string {
    return `${url}${url.includes('?') ? '&' : '?'}successfulSignup=true`;
  }
}
