import { DestroyRef, inject } from '@angular/core';

/** The arrow of a list of choices opens it as a button does. */
const ARROW = '.ng-arrow-wrapper';
const CONTROLS = `button, a, input, select, textarea, summary, label, [tabindex], ${ARROW}`;
/** What does something, or undoes it, at each press. */
const PRESSED = `button, summary, input[type=checkbox], label, ${ARROW}`;
/** What people press again and again in one place has this class, or lies in what has it. */
const REPEATED = '.pressed-often, .pressed-often *';
/** Keys that press what has the focus, or close what lies on top. */
const PRESSING = ['Enter', ' ', 'Escape'];

/**
 * Many people double-click everything, and mean one press on what was there at first. The second half of a double click
 * never reaches what the first one has brought under the pointer, such as a dialog's button, nor the same button again.
 * A key that is held down is one press too, but for what it writes in the field where it went down.
 */
export function ignoreDoubleClicks(): void {
  let pressed: Element | null = null;
  let isSwallowed = false;
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const checkClick = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const control = (event.target as Element).closest(CONTROLS);
      const isOver = control !== pressed || (!!control?.matches(PRESSED) && !control.matches(REPEATED));
      isSwallowed = event.detail > 1 && isOver;
      if (event.detail === 1) pressed = control;
    }
    // Keys press too, without a pointer.
    if (isSwallowed && event.detail) swallow(event);
  };
  let keyWentDownIn: EventTarget | null = null;
  const checkKey = (event: KeyboardEvent) => {
    const { key, repeat, target } = event;
    if (!repeat) keyWentDownIn = target;
    else if (PRESSING.includes(key) && !(target === keyWentDownIn && writes(key, target as Element)))
      swallow(event);
  };
  const events = ['mousedown', 'mouseup', 'click'] as const;
  events.forEach((type) => addEventListener(type, checkClick, { capture: true }));
  addEventListener('keydown', checkKey, { capture: true });
  inject(DestroyRef).onDestroy(() => {
    events.forEach((type) => removeEventListener(type, checkClick, { capture: true }));
    removeEventListener('keydown', checkKey, { capture: true });
  });
}

const writes = (key: string, field: Element): boolean =>
  field.matches('textarea') || (key === ' ' && field.matches('input:not([type=checkbox], [type=radio])'));
