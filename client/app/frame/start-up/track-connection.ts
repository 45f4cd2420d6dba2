import { effect, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';

/** Tells the server whose connection this is: each new connection, and each login on a live one. */
export function trackConnection(): void {
  const accounts = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect(() => {
    accounts.userId();
    if (connection.session()) connection.trace('updateConnection');
  });
}
