/*
 * Creates a function that stores a list of traffic sources in the browser and, if there is a user
 * ID, sends it to the server too.
 */
import { inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';

/** Local storage key of the visitor's traffic sources, separated by commas. */
export const SOURCE = 'source';

/**
 * Call it where `inject` works. The returned function reads `userId` anew at each call.
 */
export function sourceKeeper(): (list: string) => void {
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  return (list) => {
    safeLocalStorage.set(SOURCE, list);
    if (userId()) connection.callUnlessImpersonating('saveUserSource', list);
  };
}
