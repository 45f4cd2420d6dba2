import { effect, inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';

/** Reports each new connection to the server, and each login or logout on the connection. */
export function trackConnection(): void {
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect(() => {
    userId();
    if (connection.session()) connection.callUnlessImpersonating('updateConnection');
  });
}
