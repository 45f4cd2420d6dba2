import { safeLocalStorage } from '@app/data/browser-storage';

/** Local storage key of the list of drafts, with their owner. */
export const REGISTER = 'drafts';

/** Assigns drafts that have no owner yet to the user with this e-mail address. */
export function leaveOlderDraftsTo(address: string): void {
  if (!safeLocalStorage.get(REGISTER))
    safeLocalStorage.set(REGISTER, JSON.stringify({ owner: address, keys: [] }));
}
