import { safeLocalStorage } from '@app/data/browser-storage';

/** Under this key the device names the drafts that it keeps, and whose they are. */
export const REGISTER = 'drafts';

/**
 * What was written here before there was a register is its last user's, of whom the device knows no more than the
 * address: to be told before it forgets that too.
 */
export function leaveOlderDraftsTo(address: string): void {
  if (!safeLocalStorage.get(REGISTER))
    safeLocalStorage.set(REGISTER, JSON.stringify({ owner: address, keys: [] }));
}
