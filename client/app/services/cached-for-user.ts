import { computed, effect, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage } from '@app/data/browser-storage';

/**
 * Something about the signed-in user that changes the frame's layout: whether it holds, or a word. While it
 * is unknown, what was known last stands, so that nothing moves when the user's record arrives.
 */
export function cachedForUser<T extends boolean | string>(
  name: string,
  now: () => T | undefined,
): Signal<T | false> {
  const { userId } = inject(Accounts);
  const key = `last-known-${name}`;
  // Kept is the id of the user for whom it holds, followed by the word if it is one.
  const kept = (): T | false => {
    const [id, word] = safeLocalStorage.get(key)?.split(' ') ?? [];
    return id === userId() && ((word ?? true) as T);
  };
  const known = computed(() => !!userId() && (now() ?? kept()));
  effect(() => {
    const value = known();
    if (!value) safeLocalStorage.remove(key);
    else safeLocalStorage.set(key, value === true ? userId()! : `${userId()} ${value}`);
  });
  return known;
}
