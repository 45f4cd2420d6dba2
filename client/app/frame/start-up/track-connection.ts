import { effect, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { isInSight } from '@app/data/in-sight';
import { PlatformConnection } from '@app/data/platform-connection';

/**
 * Tells the server who is here on this connection: each new connection, and each login on a live one. Whoever can't see
 * the page isn't here, and gets mails and notifications.
 */
export function trackConnection(): void {
  const accounts = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect(() => {
    const userId = accounts.userId();
    if (!connection.session()) return;
    if (isInSight()) connection.trace('updateConnection');
    else connection.trace('clearConnection', userId);
  });
}
