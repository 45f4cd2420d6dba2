import { afterEveryRender, DestroyRef, inject, untracked } from '@angular/core';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';

/** What people can go on from. */
const TARGETS =
  ':is(h1, h2, h3, p[tabindex], input:not([type=hidden]), select, textarea, button, a[href]):not(:disabled, [hidden])';
/** What a second press would carry out by mistake, such as a payment. */
const DECISIONS = ':is(.primary, .negative).button';

const FOLLOWING = Node.DOCUMENT_POSITION_FOLLOWING;

/** What belongs together: from one to the next the way would be too far. */
const GROUPS = 'fieldset, form, section, article, file-picker, .foot-bar, .segment';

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
function successor(trail: Spot[], layer: Element): HTMLElement | undefined {
  const spot = trail.find(({ parent }) => isSeen(parent));
  if (!spot) return undefined;
  const { parent, before, after } = spot;
  let at = before?.parentElement === parent ? before.nextElementSibling : parent.firstElementChild;
  for (; at && at !== after; at = at.nextElementSibling) {
    const found = [at, ...at.querySelectorAll(TARGETS)].find(
      (each) => each.matches(`${TARGETS}:not(${DECISIONS})`) && isSeen(each),
    );
    if (found) return found as HTMLElement;
  }
  const last = after?.parentElement === parent ? undefined : parent.lastElementChild;
  const end = last ?? after ?? parent;
  // The last one of several is gone: its group may have a button that adds another.
  const isNext = (each: Element) => {
    const position = end.compareDocumentPosition(each);
    return last ? position === FOLLOWING : each === end || position & FOLLOWING;
  };
  const next = [...(parent.closest(GROUPS)?.querySelectorAll<HTMLElement>(TARGETS) ?? [])].find(
    (each) => isNext(each) && !each.matches(DECISIONS) && isSeen(each),
  );
  if (next) return next;
  const precedes = (heading: Element) =>
    !!(end.compareDocumentPosition(heading) & Node.DOCUMENT_POSITION_PRECEDING);
  return [...layer.querySelectorAll<HTMLElement>('h1, h2, h3')].filter(isSeen).findLast(precedes);
}

/**
 * For those who listen or use the keys: when the control that has the focus goes, what took its place gets it, so that
 * the focus is never nowhere. Dialogs that open, new screens and forms that open in place see to theirs first.
 */
export function recoverLostFocus(): void {
  const { topmost } = inject(OpenDialogs);
  /** What had the focus last: on the screen, and in each dialog that lies over it. */
  const places = new Map<Element, { element: HTMLElement; trail: Spot[]; path: string }>();
  /** The button of a toast, reached by key. Only what pops up at a press gives the focus back by itself. */
  let ofToast: Element | undefined;
  const topLayer = () => untracked(topmost)?.modal ?? document.querySelector('main')!;

  const remember = ({ target }: Event) => {
    const element = target as HTMLElement;
    const layer = element.closest('main, dialog, [popover]');
    ofToast = element.matches('[popover=manual] :focus-visible') ? element : undefined;
    if (!layer || layer.matches('[popover]')) return;
    places.set(layer, { element, trail: trailOf(element), path: location.pathname });
  };
  /** Whoever presses beside the controls has let go of them. */
  const letGo = ({ target }: Event) => {
    ofToast = undefined;
    if (!(target as Element).closest?.(`${TARGETS}, label, [popover]`)) places.delete(topLayer());
  };
  const leaveToast = () => {
    const layer = topLayer();
    const before = places.get(layer)?.element ?? layer.querySelector<HTMLElement>('h1');
    if (!before || document.activeElement !== document.body) return;
    if (before.tagName === 'H1') before.tabIndex = -1;
    before.focus({ preventScroll: true });
  };
  const moveOn = () => {
    const { activeElement: active, body } = document;
    const layer = topLayer();
    const place = places.get(layer);
    if (!place || isSeen(place.element) || (active && active !== body)) return;
    places.delete(layer);
    if (place.path !== location.pathname) return;
    const next = successor(place.trail, layer);
    if (!next) return;
    if (/^H\d$/.test(next.tagName)) next.tabIndex = -1;
    next.focus({ preventScroll: true });
    // For those who use the keys. A page stands still under a pointer.
    if (next.matches(':focus-visible')) next.scrollIntoView({ block: 'nearest' });
  };
  afterEveryRender({
    read: () => {
      if (ofToast && !isSeen(ofToast)) {
        ofToast = undefined;
        setTimeout(leaveToast);
      }
      for (const [layer, place] of places) {
        if (!isSeen(layer)) places.delete(layer);
        else if (isSeen(place.element)) place.trail = trailOf(place.element);
        else setTimeout(moveOn);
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
