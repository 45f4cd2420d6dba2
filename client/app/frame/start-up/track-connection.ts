/*
 * Calls `updateConnection` on the server when a session exists, and again when the user changes.
 */
import { effect, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';

export function trackConnection(): void {
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect(() => {
    // Read only to make the effect depend on the user.
    userId();
    if (connection.session()) connection.callUnlessImpersonating('updateConnection');
  });
}
