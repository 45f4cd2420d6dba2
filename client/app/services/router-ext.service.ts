import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { safeSessionStorage } from '@app/data/browser-storage';

const PREVIOUS = 'previous-address';

/** Phones load a page anew that lay behind another one. */
const isSameVisit = (): boolean => {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !!start && start.type !== 'navigate';
};

/** Remembers the address before the current one, for the screens that lead back to it. */
@Injectable({ providedIn: 'root' })
export class RouterExtService {
  private previousUrl = (isSameVisit() && safeSessionStorage.get(PREVIOUS)) || undefined;

  constructor() {
    const router = inject(Router);
    // What was typed counts, even if the user goes on before it has opened.
    let currentUrl = inject(Location).path() || '/';
    router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      // Nobody who has signed in wants to go back to where they did.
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
