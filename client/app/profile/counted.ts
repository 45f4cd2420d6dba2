import { effect, signal, Signal, untracked } from '@angular/core';
import type { User } from '@model/records/user';

/** A number that the server counts anew for each version of the user's record; the last one stands meanwhile. */
export function counted(
  user: () => User | undefined,
  count: (user: User) => Promise<number> | undefined,
): Signal<number | undefined> {
  const answer = signal<number | undefined>(undefined);
  effect(() => {
    const current = user();
    if (!current) return;
    untracked(() => count(current))?.then(
      (number) => answer.set(number),
      (error: unknown) => console.warn('Not counted', error),
    );
  });
  return answer.asReadonly();
}
