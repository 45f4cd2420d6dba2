import { computed, Injectable, signal } from '@angular/core';
import type { KvModalComponent } from './modal';

/** The dialogs that are open, the topmost last. */
@Injectable({ providedIn: 'root' })
export class OpenDialogs {
  private readonly stack = signal<readonly KvModalComponent[]>([]);

  readonly topmost = computed(() => this.stack().at(-1));

  all(): readonly KvModalComponent[] {
    return this.stack();
  }

  add(dialog: KvModalComponent): void {
    this.stack.update((stack) => [...stack, dialog]);
  }

  remove(dialog: KvModalComponent): void {
    this.stack.update((stack) => stack.filter((other) => other !== dialog));
  }
}
