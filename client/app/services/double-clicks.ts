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
/** A control that appears where the last click was ignores clicks for this time. */
const REPLACEMENT_PAUSE_MS = 700;
/** Clicks that are closer than half a touch target are at the same place. */
const SAME_PLACE_PX = 22;

/**
 * Takes a double click for one click, since many people double-click everything: the second half reaches neither the same
 * button again nor a control that has replaced it, such as "Plătește" after "Continuă". A held key counts once too, except
 * for what it writes in the field where it went down.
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
      // Whatever is beside the clicked control can be clicked at once.
      const isReplaced =
        isQuick && isSamePlace && controlOf(document.elementFromPoint(last.x, last.y)) !== last.control;
      const control = isReplaced ? last.control : controlOf(target as Element);
      isSwallowed = isReplaced || (detail > 1 && !!control?.matches(PRESSED) && !control.matches(REPEATED));
      // Not the event's time: a busy phone handles a click, and shows its result, much later.
      last = { x, y, time: performance.now(), control };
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

const controlOf = (element: Element | null): Element | null => element?.closest(CONTROLS) ?? null;
