import { computed, effect, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage } from '@app/data/browser-storage';

/**
 * Creates a signal with the result of `now`, or false for visitors. While `now` returns undefined, the signal has the
 * user's stored value, if any, to avoid layout shifts.
 */
export function cachedForUser<T extends boolean | string>(
  name: string,
  now: () => T | undefined,
): Signal<T | false> {
  const { userId } = inject(Accounts);
  const key = `last-known-${name}`;
  // Format: `<user id>` for true, `<user id> <text>` for a text.
  const stored = (): T | false => {
    const [id, word] = safeLocalStorage.get(key)?.split(' ') ?? [];
    return id === userId() && ((word ?? true) as T);
  };
  const known = computed(() => !!userId() && (now() ?? stored()));
  effect(() => {
    const value = known();
    if (!value) safeLocalStorage.remove(key);
    else safeLocalStorage.set(key, value === true ? userId()! : `${userId()} ${value}`);
  });
  return known;
}
