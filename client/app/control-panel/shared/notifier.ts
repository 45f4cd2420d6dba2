import { inject } from '@angular/core';
import { Users } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { refusalReason } from '@app/services/user-action';
import type { Methods } from '@model/contract/contract';
import type { NotificationChannels } from '@model/contract/notifications';
import type { PlatformError } from '@model/ddp/messages';

/**
 * Runs a call that tells a user this. After a lost answer the user's own notifications say whether it was carried out, if
 * they are here and it was to be told in the app.
 */
export function tellOnce(
  userId: string | null | undefined,
  text: string,
  { app }: NotificationChannels,
  tell: () => Promise<unknown>,
): Promise<unknown> {
  const timesTold = () => {
    const told = app && Users.get(userId)?.notifications?.notifications;
    return told ? told.filter(({ description }) => description === text).length : undefined;
  };
  const before = timesTold();
  return createOnce(tell, () => {
    const now = timesTold();
    if (now === undefined || before === undefined) throw new Error('Nobody here can tell');
    return now > before;
  });
}

/** Yields what notifies a user and tells the administrator whether the notification went out. */
export function notifier(): (...args: Parameters<Methods['sendPlatformNotification']>) => Promise<boolean> {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  const tellRefusal = refusalReason('Eroare la trimitere!', { timeOut: 0 });
  return async (...args) => {
    const [userId, text, , channels] = args;
    try {
      await tellOnce(userId, text, channels, () => connection.call('sendPlatformNotification', ...args));
      toasts.success(text, 'Notificarea a fost trimisă');
      return true;
    } catch (error) {
      console.warn('Not notified', error);
      tellRefusal(error as PlatformError);
      return false;
    }
  };
}
