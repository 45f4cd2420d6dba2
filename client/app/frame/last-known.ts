import { computed, effect, inject, Signal } from '@angular/core';
import { Accounts } from '@app/platform/accounts';

/**
 * Whether something holds for the signed-in user that changes the frame's layout. Until it is known, the
 * answer of the last visit stands, so that nothing moves when the user's record arrives.
 */
export function lastKnown(name: string, now: () => boolean | undefined): Signal<boolean> {
  const { userId } = inject(Accounts);
  const key = `last-known-${name}`;
  // Stored is the id of the user for whom it holds.
  const last = localStorage.getItem(key);
  const holds = computed(() => !!userId() && (now() ?? userId() === last));
  effect(() => (holds() ? localStorage.setItem(key, userId()!) : localStorage.removeItem(key)));
  return holds;
}
