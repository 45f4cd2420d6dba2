import { computed, DestroyRef, inject, Injector, runInInjectionContext, signal, Signal } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toast, ToastOptions, Toasts } from '@app/kit/toast/toasts';
import { isRefused } from '@app/data/connection-errors';
import { isEqual } from '@model/ddp/ejson';
import type { PlatformError } from '@model/ddp/messages';

export interface UserAction<Args extends unknown[]> {
  /** Resolves when the action has ended, even after an error. */
  (...args: Args): Promise<void>;
  readonly isBusy: Signal<boolean>;
  /** Returns true while the action runs or waits with these arguments. For lists with a button in each row. */
  isDoing(...args: Args): boolean;
}

const isSame = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length &&
  a.every((arg, at) => (arg instanceof Node || arg instanceof Blob ? arg === b[at] : isEqual(arg, b[at])));

/**
 * Creates the action of a button. While the action runs, a click with the same arguments as the last click is ignored,
 * and other clicks wait for their turn.
 *
 * `onRefusal` is the error message, or a function that shows the error. It isn't used for connection errors, which have
 * their own message.
 *
 * To navigate after the action, return a function from `work`. It only runs if the user is still on the screen.
 *
 *     protected readonly save = userAction(async () => {
 *       await this.connection.call('saveNote', this.note());
 *       this.toasts.success(…);
 *     }, 'Notița nu a putut fi salvată.');
 */
export function userAction<Args extends unknown[]>(
  work: (...args: Args) => Promise<unknown>,
  onRefusal: string | ((refusal: Partial<PlatformError>, ...args: Args) => unknown),
): UserAction<Args> {
  const showError = typeof onRefusal === 'string' ? errorToast(onRefusal) : whenRefused(onRefusal);
  const clicks = signal<readonly Args[]>([]);
  let latest: { args: Args; end: Promise<void> } | undefined;
  const destroyRef = inject(DestroyRef);
  const router = inject(Router);
  const toasts = inject(Toasts);
  const shownErrors = new Set<Toast>();
  const run = async (args: Args) => {
    try {
      const leave = await work(...args);
      shownErrors.forEach((toast) => toasts.dismiss(toast));
      shownErrors.clear();
      if (typeof leave === 'function' && !destroyRef.destroyed && !router.currentNavigation()) await leave();
    } catch (error) {
      console.warn('Not done', error);
      const others = toasts.list();
      showError(error as PlatformError, ...args);
      toasts
        .list()
        .filter((toast) => !others.includes(toast))
        .forEach((toast) => shownErrors.add(toast));
    } finally {
      clicks.update(([, ...waiting]) => waiting);
    }
  };
  const action = (...args: Args): Promise<void> => {
    const isBusy = clicks().length > 0;
    if (isBusy && isSame(latest!.args, args)) return latest!.end;
    clicks.update((others) => [...others, args]);
    latest = { args, end: isBusy ? latest!.end.then(() => run(args)) : run(args) };
    return latest.end;
  };
  return Object.assign(action, {
    isBusy: computed(() => clicks().length > 0),
    isDoing: (...args: Args) => clicks().some((click) => isSame(click, args)),
  });
}

/**
 * Creates actions for a dialog that can switch to another record. `work` gets the id of the record that was
 * open at the click, and must read the dialog's values before its first `await`.
 */
export const recordActions =
  (recordId: () => string | undefined) =>
  <Args extends unknown[]>(
    work: (recordId: string, ...args: Args) => Promise<unknown>,
    onRefusal: string | ((refusal: Partial<PlatformError>, recordId: string, ...args: Args) => unknown),
  ) => {
    const injector = inject(Injector);
    const actions: Record<string, UserAction<[string, ...Args]>> = {};
    const current = computed(
      () => (actions[recordId()!] ??= runInInjectionContext(injector, () => userAction(work, onRefusal))),
    );
    return Object.assign((...args: Args) => current()(recordId()!, ...args), {
      isBusy: computed(() => current().isBusy()),
    });
  };

export function errorToast(notDone: string | (() => string)): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return whenRefused(({ error, reason }) => {
    const text = typeof notDone === 'string' ? notDone : notDone();
    const isServerFault = !reason || String(error) === '500';
    toasts.error(
      `${translate.instant(text)} ${translate.instant(isServerFault ? 'Te rugăm să încerci din nou.' : reason)}`,
      translate.instant('Eroare'),
    );
  });
}

export function errorReasonToast(
  title: string | (() => string),
  options?: ToastOptions,
): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  return whenRefused(({ reason, message = '' }) =>
    toasts.error(reason ?? message, typeof title === 'string' ? title : title(), options),
  );
}

/** Creates an error handler that reports connection errors itself, and calls `show` for all other errors. */
export function whenRefused<Args extends unknown[]>(
  show: (refusal: Partial<PlatformError>, ...args: Args) => unknown,
): (error?: Partial<PlatformError>, ...args: Args) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return (error, ...args) => {
    if (isRefused(error)) show(error ?? {}, ...args);
    else toasts.error(translate.instant(error!.reason!), translate.instant('Eroare'));
  };
}
