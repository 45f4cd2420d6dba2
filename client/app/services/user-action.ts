import { inject, signal, Signal, untracked } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toast, ToastOptions, Toasts } from '@app/kit/toast/toasts';
import { isRefused } from '@app/data/unanswered';
import type { PlatformError } from '@model/ddp/messages';

/** Something that the user does with a press, and that takes a while. */
export interface UserAction<Args extends unknown[]> {
  /** Resolves when it has ended, whichever way. Pressed again meanwhile, it does nothing. */
  (...args: Args): Promise<void>;
  readonly isBusy: Signal<boolean>;
}

/**
 * Makes an action of what a screen does for its user: never twice at once, and a refusal is always told, until the next
 * try succeeds. What is to follow a success stands in `work`, after the call. The second argument says what was not
 * done, in the action's own words, or tells the refusal in the screen's own way.
 *
 *     protected readonly save = userAction(async () => {
 *       await this.connection.call('saveNote', this.note());
 *       this.toasts.success(…);
 *     }, 'Notița nu a putut fi salvată.');
 */
export function userAction<Args extends unknown[]>(
  work: (...args: Args) => Promise<unknown>,
  onRefusal: string | ((error: PlatformError, ...args: Args) => unknown),
): UserAction<Args> {
  const tellRefusal = typeof onRefusal === 'string' ? refusalNotice(onRefusal) : onRefusal;
  const isBusy = signal(false);
  const toasts = inject(Toasts);
  /** What was told of failures since the last success. */
  const told = new Set<Toast>();
  const action = async (...args: Args) => {
    if (untracked(isBusy)) return;
    isBusy.set(true);
    try {
      await work(...args);
      told.forEach((toast) => toasts.dismiss(toast));
      told.clear();
    } catch (error) {
      console.warn('Not done', error);
      const others = untracked(toasts.list);
      tellRefusal(error as PlatformError, ...args);
      untracked(toasts.list)
        .filter((toast) => !others.includes(toast))
        .forEach((toast) => told.add(toast));
    } finally {
      isBusy.set(false);
    }
  };
  return Object.assign(action, { isBusy: isBusy.asReadonly() });
}

/** Yields what tells the user that something was not done, or that it isn't known whether it was. */
export function refusalNotice(notDone: string | (() => string)): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return whenRefused(({ error, reason }) => {
    const text = typeof notDone === 'string' ? notDone : notDone();
    // Another try helps against a fault of the platform's, but not against what it says that can't be.
    const isFault = !reason || error === 500;
    toasts.error(
      `${translate.instant(text)} ${translate.instant(isFault ? 'Te rugăm să încerci din nou.' : reason)}`,
      translate.instant('Eroare'),
    );
  });
}

/** Yields what tells a refusal in the platform's own words, under a title that says what was not done. */
export function refusalReason(
  title: string | (() => string),
  options?: ToastOptions,
): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  return whenRefused(({ reason, message = '' }) =>
    toasts.error(reason ?? message, typeof title === 'string' ? title : title(), options),
  );
}

/**
 * Has `tell` speak of refusals only, in the screen's own way. After a broken line it may have been done all the same,
 * and the notice says so.
 */
export function whenRefused(
  tell: (refusal: Partial<PlatformError>) => unknown,
): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return (error) => {
    if (isRefused(error)) tell(error ?? {});
    else toasts.error(translate.instant(error!.reason!), translate.instant('Eroare'));
  };
}
