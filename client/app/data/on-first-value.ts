import { effect, inject, Injector, untracked } from '@angular/core';

/** Does something once, with the first value that there is: no more than that is followed. */
export function onFirstValue<T>(
  awaited: () => T | false | null | undefined,
  act: (value: T) => unknown,
  injector = inject(Injector),
): void {
  const wait = effect(
    () => {
      const value = awaited();
      if (!value) return;
      wait.destroy();
      untracked(() => act(value));
    },
    { injector },
  );
}
