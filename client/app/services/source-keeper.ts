import { inject, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';

/** The tags that tell where this visitor came from, joined by commas. */
export const SOURCE = 'source';

/** Yields what keeps a new list of these tags, on the device and with the user. */
export function sourceKeeper(): (list: string) => void {
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  return (list) => {
    safeLocalStorage.set(SOURCE, list);
    if (untracked(userId)) connection.callUnlessImpersonating('saveUserSource', list);
  };
}
