import { safeLocalStorage } from '@app/data/browser-storage';

export const REGISTER = 'drafts';

/** Assigns drafts without an owner to the user with this e-mail address. */
export function leaveOlderDraftsTo(address: string): void {
  if (!safeLocalStorage.get(REGISTER))
    safeLocalStorage.set(REGISTER, JSON.stringify({ owner: address, keys: [] }));
}
