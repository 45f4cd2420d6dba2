import { computed, signal, Signal, untracked } from '@angular/core';
import { exactlyOnce } from '@app/data/exactly-once';
import { isEqual } from '@model/ddp/ejson';
import { errorToast } from './user-action';

/** A value that the server stores and the user changes here. */
interface OptimisticValue<T> {
  /** The user's latest choice while it is being saved, otherwise what is stored. */
  readonly value: Signal<T>;
  /** Shows the choice at once. After the saving the stored value speaks again, and a refusal is told. */
  save(choice: T, saving: Promise<unknown>): Promise<void>;
}

/** `notDone` says what a refusal has left undone, in the choice's own words. */
export function optimisticValue<T>(stored: () => T, notDone: string | (() => string)): OptimisticValue<T> {
  const tellRefusal = errorToast(notDone);
  const unsaved = signal<{ choice: T } | undefined>(undefined);
  const isLatest = (choice: object) => untracked(unsaved) === choice;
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
      ).catch((error) => isLatest(latest) && tellRefusal(error));
      // A later choice, made meanwhile, is still on its way.
      if (isLatest(latest)) unsaved.set(undefined);
    },
  };
}
