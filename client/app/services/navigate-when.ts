import { effect, inject, linkedSignal, untracked } from '@angular/core';
import { Router } from '@angular/router';

/**
 * Calls `go` with new truthy values of `wanted`, after any current navigation has ended. Use this function for
 * automatic navigations, which mustn't cancel a navigation that the user has started.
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
