/*
 * Keeps the open dialogs in a signal whose array is replaced, not mutated, on every change, so
 * that `topmost` is computed anew.
 */
import { computed, Injectable, signal } from '@angular/core';

interface Dialog {
  readonly modal: HTMLElement;
  hasSteps(): boolean;
  isLocked(): boolean;
  hide(): void;
  leave(): void;
}

/** The open dialogs, with the topmost last. */
@Injectable({ providedIn: 'root' })
export class OpenDialogs {
  private readonly stack = signal<readonly Dialog[]>([]);

  readonly topmost = computed(() => this.stack().at(-1));

  all(): readonly Dialog[] {
    return this.stack();
  }

  add(dialog: Dialog): void {
    this.stack.update((stack) => [...stack, dialog]);
  }

  /**
   * Does nothing for an absent dialog, so hiding and later destroying one may both call it.
   */
  remove(dialog: Dialog): void {
    this.stack.update((stack) => stack.filter((other) => other !== dialog));
  }
}
