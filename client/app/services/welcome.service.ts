/*
 * Keeps flags about welcome dialogs in memory for the whole app, so a page load sets them back to
 * false.
 */
import { Injectable, signal } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class WelcomeService {
  private readonly wasShown = signal(false);
  /** True from a patient's sign-up until the welcome dialog closes. */
  readonly isWelcoming = signal(false);

  showWelcomebackModal(): boolean {
    return !this.wasShown();
  }

  setWelcomebackModalShown(shown: boolean): void {
    this.wasShown.set(shown);
  }

  resetWelcomeBackModalShown(): void {
    this.wasShown.set(false);
  }

  addWelcomeParameterToStringUrl(url: string): string {
    // `/home` becomes `/home?successfulSignup=true`, while `/home?a=1` becomes
    // `/home?a=1&successfulSignup=true`.
    return `${url}${url.includes('?') ? '&' : '?'}successfulSignup=true`;
  }
}
