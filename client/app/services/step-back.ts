import { DestroyRef, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';
import { filter } from 'rxjs';

/** What the browser keeps with a step of its history: the router's count of pages, and our mark on the step below. */
interface Step {
  ɵrouterPageId?: number;
  isFloor?: boolean;
}

/**
 * The browser's "back", a phone's most pressed key, closes what lies on top, as Escape does, and the page stays: the
 * history goes forward again before the router hears of it. Flows whose text waits for
 * its writer have steps of their own, or are left with their page.
 */
export function closeWithStepBack(): void {
  const { topmost } = inject(OpenDialogs);
  const { events } = inject(Router);
  let page = 0;
  let hasFloor = false;
  let isReturning = false;

  events
    .pipe(
      filter((event) => event instanceof NavigationEnd),
      takeUntilDestroyed(),
    )
    .subscribe(() => (page = (history.state as Step | null)?.ɵrouterPageId ?? 0));

  // Below the first page of a visit lies another site, from which nobody comes back: there "back" needs a step of ours.
  effect(() => {
    const top = topmost();
    if (!top || top.keepsText() || hasFloor || page) return;
    hasFloor = true;
    const { state } = history;
    history.replaceState({ ...state, isFloor: true }, '');
    history.pushState(state, '');
  });

  const follow = (event: PopStateEvent) => {
    const { isFloor, ɵrouterPageId: reached = page } = (event.state ?? {}) as Step;
    const top = untracked(topmost);
    const keep = () => event.stopImmediatePropagation();
    if (isReturning) {
      isReturning = false;
      keep();
      return top?.leave();
    }
    const stepsBack = page - reached + (isFloor ? 1 : 0);
    if (top && !untracked(top.keepsText) && stepsBack) {
      keep();
      isReturning = true;
      return history.go(stepsBack);
    }
    if (isFloor) {
      keep();
      history.back();
    }
  };
  addEventListener('popstate', follow, { capture: true });
  inject(DestroyRef).onDestroy(() => removeEventListener('popstate', follow, { capture: true }));
}
