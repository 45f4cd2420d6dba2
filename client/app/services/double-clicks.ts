import { DestroyRef, inject } from '@angular/core';

const CONTROLS = 'button, a, input, select, textarea, summary, label, [tabindex]';
/** Pressed twice, these would undo what the first press has done, or remove the next thing as well. */
const PRESSED_ONCE = 'summary, [aria-expanded], .negative.button, [iconButton=trash], [iconButton=remove]';

let isSecondHalf = false;

/** Whether the press that is being carried out is the second half of a double click, on the same control. */
export const isPressedTwice = (): boolean => isSecondHalf;

/**
 * Many people double-click everything. They mean what was there at first: the second half of a double click never
 * reaches what the first one has brought under the pointer, such as a dialog's button. Fast presses of one and the same
 * button, such as a page link, all count.
 */
export function followDoubleClicks(): void {
  let pressed: Element | null = null;
  let isSwallowed = false;
  const check = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const control = (event.target as Element).closest(CONTROLS);
      isSwallowed = event.detail > 1 && (control !== pressed || !!control?.matches(PRESSED_ONCE));
      if (event.detail === 1) pressed = control;
    }
    // Keys press too, without a pointer.
    if (isSwallowed && event.detail) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'click' && event.detail > 1) {
      isSecondHalf = true;
      setTimeout(() => (isSecondHalf = false));
    }
  };
  const events = ['mousedown', 'mouseup', 'click'] as const;
  events.forEach((type) => addEventListener(type, check, { capture: true }));
  inject(DestroyRef).onDestroy(() =>
    events.forEach((type) => removeEventListener(type, check, { capture: true })),
  );
}
