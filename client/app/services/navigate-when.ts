import { effect, inject, linkedSignal, untracked } from '@angular/core';
import { Router } from '@angular/router';

/**
 * For navigations that nobody asked for: takes the user to what is wanted, once, and not before a navigation under
 * way has ended. So whoever is on the way to another page gets there.
 */
export function navigateWhen<T>(
  wanted: () => T | false | null | undefined,
  go: (wanted: T) => unknown,
): void {
  const { currentNavigation } = inject(Router);
  const pending = linkedSignal(wanted);
  effect(() => {
    const next = pending();
    if (!next || currentNavigation()) return;
    pending.set(undefined);
    untracked(() => go(next));
  });
}
