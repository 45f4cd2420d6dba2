/*
 * Remembers for the main page and each dialog which element last had the focus and where it stood
 * in the DOM. `focusin` records a place, and after every render the place is either refreshed,
 * while its element is visible, or handed to `moveOn`, which focuses what `successor` finds. It
 * must be called in an injection context, whose destruction removes the listeners.
 */
import { afterEveryRender, DestroyRef, inject } from '@angular/core';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

/**
 * Headings count although they can't take the focus by themselves; they get a `tabIndex` of -1
 * just before they are focused.
 */
const FOCUSABLE =
  ':is(h1, h2, h3, p[tabindex], input:not([type=hidden]), select, textarea, button, a[href]):not(:disabled, [hidden])';
/** Buttons that must not get the focus automatically: a second Enter could pay, delete or cancel something. */
const RISKY_BUTTONS = ':is(.primary, .negative, .remove).button, [backButton]';

const FOLLOWING = Node.DOCUMENT_POSITION_FOLLOWING;

/**
 * The search for a following control stays inside the nearest of these around the lost element.
 */
const GROUPS = 'fieldset, form, section, article, file-picker, .foot-bar, .segment';

interface Place {
  element: HTMLElement;
  trail: Spot[];
  path: string;
  isInert?: boolean;
}

/**
 * One level of the way up from an element. The siblings mark the gap it leaves, but may be gone
 * themselves by the time the gap is searched.
 */
interface Spot {
  parent: Element;
  before: Element | null;
  after: Element | null;
}

const isSeen = (element: Element | undefined): element is HTMLElement =>
  !!element?.isConnected && element.getClientRects().length > 0;

/**
 * Lists the levels from the closest parent up to the root. It has to run while the element is
 * still in the document, because a removed element has lost its parent.
 */
function trailOf(element: Element): Spot[] {
  const trail: Spot[] = [];
  for (let at = element; at.parentElement; at = at.parentElement) {
    trail.push({ parent: at.parentElement, before: at.previousElementSibling, after: at.nextElementSibling });
  }
  return trail;
}

/**
 * Starts at the closest ancestor still visible and tries three things in order: what now fills the
 * gap, the next control in the same group, and the closest heading before it.
 */
function successor(trail: Spot[], layer: Element): HTMLElement | undefined {
  const spot = trail.find(({ parent }) => isSeen(parent));
  if (!spot) return undefined;
  const { parent, before, after } = spot;
  // With siblings A, X, B and X replaced by Y, the loop starts after A and stops at B, so it looks
  // only into Y.
  let at = before?.parentElement === parent ? before.nextElementSibling : parent.firstElementChild;
  for (; at && at !== after; at = at.nextElementSibling) {
    const found = [at, ...at.querySelectorAll(FOCUSABLE)].find(
      (each) => each.matches(`${FOCUSABLE}:not(${RISKY_BUTTONS})`) && isSeen(each),
    );
    if (found) return found as HTMLElement;
  }
  const last = after?.parentElement === parent ? undefined : parent.lastElementChild;
  const end = last ?? after ?? parent;
  const isNext = (each: Element) => {
    // Without a surviving `after`, the search begins behind the parent's last child. The strict
    // comparison leaves out that child's own descendants, whose position also has the contained-by
    // bit. Otherwise `after` and its contents are candidates too.
    const position = end.compareDocumentPosition(each);
    return last ? position === FOLLOWING : each === end || position & FOLLOWING;
  };
  const next = [...(parent.closest(GROUPS)?.querySelectorAll<HTMLElement>(FOCUSABLE) ?? [])].find(
    (each) => isNext(each) && !each.matches(RISKY_BUTTONS) && isSeen(each),
  );
  if (next) return next;
  const precedes = (heading: Element) =>
    !!(end.compareDocumentPosition(heading) & Node.DOCUMENT_POSITION_PRECEDING);
  return [...layer.querySelectorAll<HTMLElement>('h1, h2, h3')].filter(isSeen).findLast(precedes);
}

/**
 * When the focused control disappears, focuses an element nearby, so that keyboard and screen reader users can
 * continue there. Does nothing if a new dialog, screen or form has already taken the focus.
 */
export function recoverLostFocus(): void {
  const { topmost } = inject(OpenDialogs);
  const places = new Map<Element, Place>();
  /** A toast's button that was focused by keyboard. The browser doesn't restore the focus when a toast closes. */
  let toastButton: Element | undefined;
  const topLayer = () => topmost()?.modal ?? document.querySelector('main')!;

  const remember = ({ target }: Event) => {
    const element = target as HTMLElement;
    const layer = element.closest('main, dialog, [popover]');
    toastButton = element.matches('[popover=manual] :focus-visible') ? element : undefined;
    if (!layer || layer.matches('[popover]')) return;
    places.set(layer, { element, trail: trailOf(element), path: location.pathname });
  };
  const letGo = ({ target }: Event) => {
    toastButton = undefined;
    // Pressing on something that takes no focus means the user has left the control, so its later
    // disappearance moves nothing.
    if (!(target as Element).closest?.(`${FOCUSABLE}, label, [popover]`)) places.delete(topLayer());
  };
  const leaveToast = () => {
    const layer = topLayer();
    const before = places.get(layer)?.element ?? layer.querySelector<HTMLElement>('h1');
    if (!before || document.activeElement !== document.body) return;
    if (before.tagName === 'H1') before.tabIndex = -1;
    before.focus({ preventScroll: true });
  };
  /** Fields lose the focus while their form is `inert`, for example while it is being sent. */
  const restoreAfterInert = (layer: Element, place: Place) => {
    const wasInert = place.isInert;
    // Updated before the checks, so the focus returns only in the render where `inert` ends.
    place.isInert = !!place.element.closest('[inert]');
    if (!wasInert || place.isInert || layer !== topLayer() || document.activeElement !== document.body)
      return;
    place.element.focus({ preventScroll: true });
  };
  const moveOn = () => {
    const { activeElement: active, body } = document;
    const layer = topLayer();
    const place = places.get(layer);
    if (!place || isSeen(place.element) || (active && active !== body)) return;
    // Forgotten before the remaining checks, so each loss is handled once, even if several renders
    // have scheduled this function.
    places.delete(layer);
    if (place.path !== location.pathname) return;
    const next = successor(place.trail, layer);
    if (!next) return;
    if (/^H\d$/.test(next.tagName)) next.tabIndex = -1;
    next.focus({ preventScroll: true });
    // Scroll only for keyboard users: the page shouldn't move under the mouse.
    if (next.matches(':focus-visible')) next.scrollIntoView({ block: 'nearest' });
  };
  afterEveryRender({
    read: () => {
      if (toastButton && !isSeen(toastButton)) {
        toastButton = undefined;
        setTimeout(leaveToast);
      }
      for (const [layer, place] of places) {
        if (!isSeen(layer)) places.delete(layer);
        else if (isSeen(place.element)) {
          // Refreshed after each render, so when the element disappears, the trail still describes
          // its last surroundings.
          place.trail = trailOf(place.element);
          restoreAfterInert(layer, place);
        } else setTimeout(moveOn);
      }
    },
  });
  addEventListener('focusin', remember);
  addEventListener('pointerdown', letGo);
  inject(DestroyRef).onDestroy(() => {
    removeEventListener('focusin', remember);
    removeEventListener('pointerdown', letGo);
  });
}
