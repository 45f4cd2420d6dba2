import { DestroyRef, inject } from '@angular/core';

/** Leaves out labels without `for`: they contain a text field, where a double click selects a word. */
const BUTTONS =
  'button, a, label[for], input[type=checkbox], summary, .ng-option, .ng-value-icon, .ng-arrow-wrapper';
const DOUBLE_CLICK_MS = 400;
const REPLACEMENT_PAUSE_MS = 700;
const SAME_PLACE_PX = 22;
const ACTION_KEYS = ['Enter', ' ', 'Escape'];

/**
 * Counts quick clicks at one place as one click. If the click has brought another button there, such as "Plătește" after
 * "Continuă", that button works only after 0.7 seconds without clicks at that place. A button with the same content, such
 * as the "×" of the next row, or another option of an open list can be clicked sooner.
 *
 * Also ignores most repeated events of a held Enter, space or Escape key.
 */
export function ignoreDoubleClicks(): void {
  let last = { x: 0, y: 0, content: undefined as string | undefined, time: -Infinity };
  let pauseStart = -Infinity;
  let isIgnored = false;
  const isAtLast = ({ clientX, clientY }: MouseEvent) =>
    Math.hypot(clientX - last.x, clientY - last.y) < SAME_PLACE_PX;
  const checkClick = (event: MouseEvent) => {
    // `detail` is 0 for clicks by keyboard.
    if (!event.detail) return;
    if (event.type === 'mousedown') {
      const { clientX: x, clientY: y, timeStamp: time } = event;
      const target = event.target as Element;
      const button = target.closest('.pressed-often') ? null : target.closest(BUTTONS);
      const content = button?.matches('.ng-option') ? 'option' : button?.innerHTML;
      // A click beside a dialog usually closes it, so the dialog, which is the event's target, counts as a button.
      const isButton = !!button || target.matches('dialog');
      // After such a click, `last.content` is undefined, because the buttons behind the dialog aren't new.
      const isReplacement = isButton && last.content !== undefined && content !== last.content;
      const isTooSoon =
        time - last.time < DOUBLE_CLICK_MS || (isReplacement && time - pauseStart < REPLACEMENT_PAUSE_MS);
      isIgnored = isTooSoon && isAtLast(event);
      if (isIgnored) last.time = time;
      else if (isButton) last = { x, y, content, time };
    }
    if (isIgnored) ignore(event);
    if (!isAtLast(event)) return;
    // The pause starts when the screen has been redrawn, which takes a while on slow phones.
    pauseStart = Infinity;
    requestAnimationFrame(() => setTimeout(() => (pauseStart = performance.now())));
  };
  let keyWentDownIn: EventTarget | null = null;
  const checkKey = (event: KeyboardEvent) => {
    const { key, repeat, target } = event;
    if (!repeat) keyWentDownIn = target;
    else if (ACTION_KEYS.includes(key) && !(target === keyWentDownIn && writes(key, target as Element)))
      ignore(event);
  };
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  for (const type of ['mousedown', 'mouseup', 'click'] as const) addEventListener(type, checkClick, options);
  addEventListener('keydown', checkKey, options);
  inject(DestroyRef).onDestroy(() => listening.abort());
}

function ignore(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

const writes = (key: string, field: Element): boolean =>
  field.matches('textarea') || (key === ' ' && field.matches('input:not([type=checkbox], [type=radio])'));
