/*
 * Creates a function that sends a notification and reports the outcome in a toast. Failures don't
 * reject: the caller gets false and can keep its dialog open.
 */
import { inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { errorReasonToast } from '@app/services/user-action';
import type { Methods } from '@model/contract/contract';
import type { PlatformError } from '@model/ddp/messages';

/**
 * Call it in an injection context. The default handler is also created there, once per notifier.
 */
export function notifier(
  showError = errorReasonToast('Eroare la trimitere!', { timeOut: 0 }),
): (...args: Parameters<Methods['sendPlatformNotification']>) => Promise<boolean> {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  return async (...args) => {
    try {
      await connection.call('sendPlatformNotification', ...args);
      // The second argument is the notification's text, which becomes the toast's first argument.
      toasts.success(args[1], 'Notificarea a fost trimisă', { timeOut: 5000 });
      return true;
    } catch (error) {
      console.warn('Not notified', error);
      showError(error as PlatformError);
      return false;
    }
  };
}
