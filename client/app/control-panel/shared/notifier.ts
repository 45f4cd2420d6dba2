import { inject } from '@angular/core';
import { Users } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { refusalReason } from '@app/services/user-action';
import type { Methods } from '@model/contract/contract';
import type { PlatformError } from '@model/ddp/messages';

type Notification = Parameters<Methods['sendPlatformNotification']>;

/** How often the user has been told this, if that can be known: only the app keeps what it tells. */
function timesTold([userId, text, , channels]: Notification): number | undefined {
  const user = Users.get(userId);
  if (!user || !channels.app) return undefined;
  return (user.notifications?.notifications ?? []).filter(({ description }) => description === text).length;
}

/** Yields what notifies a user and tells the administrator whether the notification went out. */
export function notifier(): (...args: Notification) => Promise<boolean> {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  const tellRefusal = refusalReason('Eroare la trimitere!', { timeOut: 0 });
  return async (...args) => {
    const before = timesTold(args);
    try {
      await createOnce(
        () => connection.call('sendPlatformNotification', ...args),
        () => {
          const now = timesTold(args);
          if (now === undefined || before === undefined) throw new Error('Nobody here can tell');
          return now > before;
        },
      );
      toasts.success(args[1], 'Notificarea a fost trimisă');
      return true;
    } catch (error) {
      console.warn('Not notified', error);
      tellRefusal(error as PlatformError);
      return false;
    }
  };
}
