import { effect, inject, Injector, untracked } from '@angular/core';

/** Runs `act` once, with the first truthy value that `awaited` returns. */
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
