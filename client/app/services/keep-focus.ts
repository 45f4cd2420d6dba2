import { afterEveryRender, DestroyRef, inject } from '@angular/core';

/** What people can go on from. */
const TARGETS =
  ':is(h1, h2, h3, input:not([type=hidden]), select, textarea, button, a[href]):not(:disabled, [hidden])';
const HEADINGS = 'main :is(h1, h2, h3)';

/** An element within its parent, and what stands around it. */
interface Spot {
  parent: Element;
  before: Element | null;
  after: Element | null;
}

const isSeen = (element: Element | undefined): element is HTMLElement =>
  !!element?.isConnected && element.getClientRects().length > 0;

/** From the element outwards. */
function trailOf(element: Element): Spot[] {
  const trail: Spot[] = [];
  for (let at = element; at.parentElement; at = at.parentElement) {
    trail.push({ parent: at.parentElement, before: at.previousElementSibling, after: at.nextElementSibling });
  }
  return trail;
}

/** What stands now where the trail led, or else the heading above. */
function successor(trail: Spot[]): HTMLElement | undefined {
  const spot = trail.find(({ parent }) => isSeen(parent));
  if (!spot) return undefined;
  const { parent, before, after } = spot;
  let at = before?.parentElement === parent ? before.nextElementSibling : parent.firstElementChild;
  for (; at && at !== after; at = at.nextElementSibling) {
    const found = [at, ...at.querySelectorAll(TARGETS)].find((each) => each.matches(TARGETS) && isSeen(each));
    if (found) return found as HTMLElement;
  }
  const end = after?.parentElement === parent ? after : parent.lastElementChild;
  const precedes = (heading: Element) =>
    !end || !!(end.compareDocumentPosition(heading) & Node.DOCUMENT_POSITION_PRECEDING);
  return [...document.querySelectorAll<HTMLElement>(HEADINGS)].filter(isSeen).findLast(precedes);
}

/**
 * For those who listen or use the keys: when the control that has the focus goes, what took its place gets it, so that
 * the focus is never nowhere. Dialogs, new screens and forms that open in place see to theirs first.
 */
export function keepFocus(): void {
  let focused: HTMLElement | undefined;
  let trail: Spot[] = [];
  let path = '';

  const remember = ({ target }: Event) => {
    const element = target as HTMLElement;
    // What lies above the screen gives the focus back by itself.
    if (!element.closest('main') || element.closest('dialog, [popover]')) return;
    focused = element;
    path = location.pathname;
    trail = trailOf(element);
  };
  /** Whoever presses beside the controls has let go of them. */
  const letGo = ({ target }: Event) => {
    if (!(target as Element).closest?.(`${TARGETS}, label, dialog, [popover]`)) focused = undefined;
  };
  const moveOn = () => {
    const { activeElement: active, body } = document;
    if (!focused || isSeen(focused) || (active && active !== body)) return;
    focused = undefined;
    if (path !== location.pathname) return;
    const next = successor(trail);
    if (!next) return;
    if (/^H\d$/.test(next.tagName)) next.tabIndex = -1;
    next.focus({ preventScroll: true });
  };
  afterEveryRender({
    read: () => {
      if (!focused) return;
      if (isSeen(focused)) trail = trailOf(focused);
      else setTimeout(moveOn);
    },
  });
  addEventListener('focusin', remember);
  addEventListener('pointerdown', letGo);
  inject(DestroyRef).onDestroy(() => {
    removeEventListener('focusin', remember);
    removeEventListener('pointerdown', letGo);
  });
}
