import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { safeSessionStorage } from '@app/data/browser-storage';

const PREVIOUS = 'previous-address';

/** Returns true if the browser has opened this page before: it was reloaded, or reached by "back" or "forward". */
export const pageWasReopened = (): boolean => {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !!start && start.type !== 'navigate';
};

@Injectable({ providedIn: 'root' })
export class RouterExtService {
  private previousUrl = (pageWasReopened() && safeSessionStorage.get(PREVIOUS)) || undefined;

  constructor() {
    const router = inject(Router);
    // Start with the browser's URL, because the first navigation may already lead elsewhere.
    let currentUrl = inject(Location).path() || '/';
    router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      if (!/^\/(login|signup)/.test(currentUrl)) {
        this.previousUrl = currentUrl;
        safeSessionStorage.set(PREVIOUS, currentUrl);
      }
      currentUrl = event.url;
    });
  }

  getPreviousUrl(): string | undefined {
    return this.previousUrl;
  }
}
