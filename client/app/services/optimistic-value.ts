import { computed, signal, Signal } from '@angular/core';
import { exactlyOnce } from '@app/data/exactly-once';
import { isEqual } from '@model/ddp/ejson';
import { errorToast } from './user-action';

interface OptimisticValue<T> {
  /** The user's latest choice while it is being saved, otherwise the stored value. */
  readonly value: Signal<T>;
  /** Shows `choice` while it is being saved. A failure is reported, unless the user has made a newer choice. */
  save(choice: T, saving: Promise<unknown>): Promise<void>;
}

/** `notDone` is the start of the error message after a refused save. */
export function optimisticValue<T>(stored: () => T, notDone: string | (() => string)): OptimisticValue<T> {
  const showError = errorToast(notDone);
  const unsaved = signal<{ choice: T } | undefined>(undefined);
  const isLatest = (choice: object) => unsaved() === choice;
  return {
    value: computed(() => {
      const latest = unsaved();
      return latest ? latest.choice : stored();
    }),
    async save(choice, saving) {
      const latest = { choice };
      unsaved.set(latest);
      await exactlyOnce(
        () => saving,
        () => isEqual(stored(), choice),
      ).catch((error) => isLatest(latest) && showError(error));
      if (isLatest(latest)) unsaved.set(undefined);
    },
  };
}
