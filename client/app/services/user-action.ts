import { inject, signal, Signal, untracked } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { isRefused } from '@app/data/unanswered';
import type { PlatformError } from '@model/ddp/messages';

/** Something that the user does with a press, and that takes a while. */
export interface UserAction<Args extends unknown[]> {
  /** Resolves when it has ended, whichever way. Pressed again meanwhile, it does nothing. */
  (...args: Args): Promise<void>;
  readonly isBusy: Signal<boolean>;
}

/**
 * Makes an action of what a screen does for its user: never twice at once, and a refusal is always told. What is to
 * follow a success stands in `work`, after the call. `onRefusal` tells it in the screen's own way instead of a toast.
 *
 *     protected readonly save = userAction(async () => {
 *       await this.connection.call('saveNote', this.note());
 *       this.toasts.success(…);
 *     });
 */
export function userAction<Args extends unknown[]>(
  work: (...args: Args) => Promise<unknown>,
  onRefusal?: (error: PlatformError, ...args: Args) => unknown,
): UserAction<Args> {
  const tellRefusal = refusalNotice();
  const isBusy = signal(false);
  const action = async (...args: Args) => {
    if (untracked(isBusy)) return;
    isBusy.set(true);
    try {
      await work(...args);
    } catch (error) {
      console.warn('Not done', error);
      if (onRefusal) onRefusal(error as PlatformError, ...args);
      else tellRefusal(error as PlatformError);
    } finally {
      isBusy.set(false);
    }
  };
  return Object.assign(action, { isBusy: isBusy.asReadonly() });
}

/** Yields what tells the user that something was not saved, or that it isn't known whether it was. */
export function refusalNotice(): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return (error) =>
    toasts.error(
      translate.instant(
        isRefused(error) ? 'Modificarea nu a putut fi salvată. Te rugăm să încerci din nou.' : error!.reason!,
      ),
      translate.instant('Eroare'),
    );
}
