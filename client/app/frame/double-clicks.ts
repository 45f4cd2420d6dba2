import { DestroyRef, inject } from '@angular/core';

const ARROW = '.ng-arrow-wrapper';
const CONTROLS = `button, a, input, select, textarea, summary, label, [tabindex], ${ARROW}`;
/** A double click on these controls usually counts as one click. */
const BUTTONS = `button, summary, input[type=checkbox], label, ${ARROW}`;
/** Controls that are meant to be clicked repeatedly, such as "next page". */
const REPEATED = '.pressed-often, .pressed-often *';
const ACTION_KEYS = ['Enter', ' ', 'Escape'];
const REPLACEMENT_PAUSE_MS = 700;
const SAME_PLACE_PX = 22;

/**
 * Ignores the second click of a double click on most buttons, or on a control that has replaced the clicked one.
 * Also ignores most repeated events of a held Enter, space or Escape key.
 */
export function ignoreDoubleClicks(): void {
  let last = { x: 0, y: 0, time: -Infinity, control: null as Element | null };
  let isSwallowed = false;
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const checkClick = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const { clientX: x, clientY: y, timeStamp, detail, target } = event;
      const isQuick = timeStamp - last.time < REPLACEMENT_PAUSE_MS;
      const isSamePlace = Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX;
      // A quick second click is ignored if the control under the first click has changed.
      const isReplaced =
        isQuick && isSamePlace && controlOf(document.elementFromPoint(last.x, last.y)) !== last.control;
      const control = isReplaced ? last.control : controlOf(target as Element);
      isSwallowed = isReplaced || (detail > 1 && !!control?.matches(BUTTONS) && !control.matches(REPEATED));
      // On a busy phone, a click may be handled long after its `timeStamp`.
      last = { x, y, time: performance.now(), control };
    }
    // `detail` is 0 for clicks by keyboard.
    if (isSwallowed && event.detail) swallow(event);
  };
  let keyWentDownIn: EventTarget | null = null;
  const checkKey = (event: KeyboardEvent) => {
    const { key, repeat, target } = event;
    if (!repeat) keyWentDownIn = target;
    else if (ACTION_KEYS.includes(key) && !(target === keyWentDownIn && writes(key, target as Element)))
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

const controlOf = (element: Element | null): Element | null => element?.closest(CONTROLS) ?? null;
