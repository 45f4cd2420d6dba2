import { inject, Injectable, linkedSignal, Signal, signal } from '@angular/core';

@Injectable({ providedIn: 'root' })
class Pointer {
  readonly isDown = signal(false);

  constructor() {
    for (const event of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const) {
      const follow = ({ buttons }: PointerEvent) => this.isDown.set(buttons > 0);
      addEventListener(event, follow, { capture: true, passive: true });
    }
  }
}

/**
 * Returns the value as a signal that doesn't change while a mouse button or finger is down, so that a new error message
 * can't move a button away during the click.
 */
export function stillWhilePressed<T>(value: () => T): Signal<T> {
  const pointer = inject(Pointer);
  return linkedSignal<{ isDown: boolean; value: T }, T>({
    source: () => ({ isDown: pointer.isDown(), value: value() }),
    computation: (now, before) => (now.isDown && before ? before.value : now.value),
  }).asReadonly();
}
