import { inject, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { onDevice } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';

/** The tags that tell where this visitor came from, joined by commas. */
export const SOURCE = 'source';

/** Yields what keeps a new list of these tags, on the device and with the user. */
export function sourceKeeper(): (list: string) => void {
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  return (list) => {
    onDevice.set(SOURCE, list);
    if (untracked(userId)) connection.trace('saveUserSource', list);
  };
}
