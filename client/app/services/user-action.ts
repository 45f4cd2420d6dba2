import {
  computed,
  DestroyRef,
  inject,
  Injector,
  runInInjectionContext,
  signal,
  Signal,
  untracked,
} from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toast, ToastOptions, Toasts } from '@app/kit/toast/toasts';
import { isRefused } from '@app/data/connection-errors';
import { isEqual } from '@model/ddp/ejson';
import type { PlatformError } from '@model/ddp/messages';

/** Something that the user does with a press, and that takes a while. */
export interface UserAction<Args extends unknown[]> {
  /** Resolves when it has ended, whichever way. */
  (...args: Args): Promise<void>;
  readonly isBusy: Signal<boolean>;
  /** Whether this very press is being carried out, for one button of many. */
  isDoing(...args: Args): boolean;
}

const isSame = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length &&
  a.every((arg, at) => (arg instanceof Node || arg instanceof Blob ? arg === b[at] : isEqual(arg, b[at])));

/**
 * Makes an action of what a screen does for its user. Its arguments say what a press is about: pressed again about the
 * same, it does nothing, and about something else it follows in its turn. A refusal is always told, until the next try
 * succeeds. What is to follow a success stands in `work`, after the call; `work` ends when its result can be seen. The
 * second argument says what was not done, in the action's own words, or tells a refusal in the screen's own way; a
 * broken line is no refusal.
 *
 * To navigate after the call, `work` returns a function that does it. It isn't called if the user has left the screen by
 * then, or is leaving it.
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
  const tellRefusal = typeof onRefusal === 'string' ? errorToast(onRefusal) : whenRefused(onRefusal);
  /** The press that is being carried out, and those that wait for their turn. */
  const presses = signal<readonly Args[]>([]);
  let latest: { args: Args; end: Promise<void> } | undefined;
  const destroyRef = inject(DestroyRef);
  const router = inject(Router);
  const toasts = inject(Toasts);
  /** What was told of failures since the last success. */
  const told = new Set<Toast>();
  const carryOut = async (args: Args) => {
    try {
      const leave = await work(...args);
      told.forEach((toast) => toasts.dismiss(toast));
      told.clear();
      if (typeof leave === 'function' && !destroyRef.destroyed && !router.currentNavigation()) await leave();
    } catch (error) {
      console.warn('Not done', error);
      const others = untracked(toasts.list);
      tellRefusal(error as PlatformError, ...args);
      untracked(toasts.list)
        .filter((toast) => !others.includes(toast))
        .forEach((toast) => told.add(toast));
    } finally {
      presses.update(([, ...waiting]) => waiting);
    }
  };
  const action = (...args: Args): Promise<void> => {
    const isBusy = untracked(presses).length > 0;
    if (isBusy && isSame(latest!.args, args)) return latest!.end;
    presses.update((others) => [...others, args]);
    latest = { args, end: isBusy ? latest!.end.then(() => carryOut(args)) : carryOut(args) };
    return latest.end;
  };
  return Object.assign(action, {
    isBusy: computed(() => presses().length > 0),
    isDoing: (...args: Args) => presses().some((press) => isSame(press, args)),
  });
}

/**
 * Returns the function that creates the actions of a dialog, for dialogs that show one record after another. `work` gets
 * the id of the record that was open at the click. It has to read everything else before its first call: another record
 * may be open when the response arrives. Each record has its own `userAction`, so that none waits for another one's call.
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

/** Yields what tells the user that something was not done, or that it isn't known whether it was. */
export function errorToast(notDone: string | (() => string)): (error?: Partial<PlatformError>) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return whenRefused(({ error, reason }) => {
    const text = typeof notDone === 'string' ? notDone : notDone();
    // Another try helps against a fault of the platform's, but not against what it says that can't be.
    const isFault = !reason || String(error) === '500';
    toasts.error(
      `${translate.instant(text)} ${translate.instant(isFault ? 'Te rugăm să încerci din nou.' : reason)}`,
      translate.instant('Eroare'),
    );
  });
}

/** Yields what tells a refusal in the platform's own words, under a title that says what was not done. */
export function errorReasonToast(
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
export function whenRefused<Args extends unknown[]>(
  tell: (refusal: Partial<PlatformError>, ...args: Args) => unknown,
): (error?: Partial<PlatformError>, ...args: Args) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return (error, ...args) => {
    if (isRefused(error)) tell(error ?? {}, ...args);
    else toasts.error(translate.instant(error!.reason!), translate.instant('Eroare'));
  };
}
