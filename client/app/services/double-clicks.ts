import { DestroyRef, inject } from '@angular/core';

const CONTROLS = 'button, a, input, select, textarea, summary, label, [tabindex]';
/** What does something, or undoes it, at each press. */
const PRESSED = 'button, summary, input[type=checkbox], label';
/** What people press again and again in one place. */
const REPEATED = '.pagination *, .zoom-buttons *';

/**
 * Many people double-click everything, and mean one press on what was there at first. The second half of a double click
 * never reaches what the first one has brought under the pointer, such as a dialog's button, nor the same button again.
 */
export function followDoubleClicks(): void {
  let pressed: Element | null = null;
  let isSwallowed = false;
  const check = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const control = (event.target as Element).closest(CONTROLS);
      const isOver = control !== pressed || (!!control?.matches(PRESSED) && !control.matches(REPEATED));
      isSwallowed = event.detail > 1 && isOver;
      if (event.detail === 1) pressed = control;
    }
    // Keys press too, without a pointer.
    if (!isSwallowed || !event.detail) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const events = ['mousedown', 'mouseup', 'click'] as const;
  events.forEach((type) => addEventListener(type, check, { capture: true }));
  inject(DestroyRef).onDestroy(() =>
    events.forEach((type) => removeEventListener(type, check, { capture: true })),
  );
}
