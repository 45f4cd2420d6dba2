/*
 * Fades items that stick out of a horizontal strip, and lets the mouse scroll it on wide screens.
 * Opacities are measured again when scrolling pauses and when the strip changes its size. A drag
 * goes from grab through drag to release, which share the start position and two flags, and the
 * click that ends a drag is kept from the items.
 */
import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { BreakpointService } from '@app/kit/breakpoint.service';

type Span = Pick<DOMRect, 'left' | 'right'>;

const FAINTEST = 0.5;

/**
 * Returns the visible share of the item's width, at least FAINTEST. In a strip from 100 to 300, an
 * item from 225 to 325 gives (300 - 225) / 100 = 0.75. An item from 310 to 400 gives a negative
 * share, which is raised to 0.5.
 */
export function opacityWithin(strip: Span, item: Span): number {
  if (item.left >= strip.left && item.right <= strip.right) return 1;
  const visible = item.right > strip.right ? strip.right - item.left : item.right - strip.left;
  return Math.max(FAINTEST, visible / (item.right - item.left));
}

const SCROLL_END_DELAY_MS = 25;
/** Pixels scrolled per pixel that the mouse moves. */
const DRAG_SPEED = 2;

/** Fades the items at the edges of a horizontal strip. On wide screens, the strip scrolls by mouse drag and wheel. */
@Directive({ selector: '[fadeVisibleItems]' })
export class FadeVisibleItemsDirective {
  private readonly strip = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isComputer = inject(BreakpointService).isComputer;
  private isMouseDown = false;
  private hasMoved = false;
  private startX = 0;
  private scrollLeft = 0;

  constructor() {
    const { strip } = this;
    let scrollEnd: ReturnType<typeof setTimeout> | undefined;
    // Use plain listeners, because they don't trigger change detection.
    strip.addEventListener('scroll', () => {
      // Each scroll event restarts the timer, so the items are measured once the strip has been
      // still for 25 ms.
      clearTimeout(scrollEnd);
      scrollEnd = setTimeout(() => this.fade(), SCROLL_END_DELAY_MS);
    });
    strip.addEventListener('focusin', (event) => this.bringIntoView(event.target as HTMLElement));
    strip.addEventListener('mousedown', (event) => this.grab(event));
    strip.addEventListener('mousemove', (event) => this.drag(event));
    strip.addEventListener('mouseup', () => this.release());
    strip.addEventListener('mouseleave', () => this.release());
    // Capturing runs this before the click handlers of the items, so it can still stop the event.
    strip.addEventListener('click', (event) => this.ignoreClickAfterDrag(event), { capture: true });
    // A passive listener couldn't prevent the page from scrolling along.
    strip.addEventListener('wheel', (event) => this.turn(event), { passive: false });
    if (this.isComputer()) strip.style.cursor = 'grab';
    // The observer also reports once when it starts observing, which fades the items for the first
    // time.
    const room = new ResizeObserver(() => this.fade());
    room.observe(strip);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(scrollEnd);
      room.disconnect();
    });
  }

  private fade(): void {
    const strip = this.strip.getBoundingClientRect();
    const items = [...this.strip.querySelectorAll<HTMLElement>('.item')];
    const opacities = items.map((item) => opacityWithin(strip, item.getBoundingClientRect()));
    items.forEach((item, at) => (item.style.opacity = String(opacities[at])));
  }

  /** Scrolls an item focused by keyboard into view. A clicked item must not move, or the click would miss. */
  private bringIntoView(item: HTMLElement): void {
    if (!item.matches(':focus-visible')) return;
    item.scrollIntoView({ block: 'nearest', inline: 'center' });
  }

  private grab(event: MouseEvent): void {
    if (!this.isComputer()) return;
    // Keeps the browser from selecting text or dragging an image instead.
    event.preventDefault();
    this.isMouseDown = true;
    this.hasMoved = false;
    this.startX = event.pageX;
    this.scrollLeft = this.strip.scrollLeft;
    this.strip.style.cursor = 'grabbing';
  }

  private drag(event: MouseEvent): void {
    if (!this.isMouseDown || !this.isComputer()) return;
    event.preventDefault();
    const distance = event.pageX - this.startX;
    // Up to 3 pixels still count as a click. Once set, the flag stays, even if the mouse returns
    // to its start.
    this.hasMoved ||= Math.abs(distance) > 3;
    // Counts from where the drag began: moving 40 pixels to the left scrolls 80 pixels further.
    this.strip.scrollLeft = this.scrollLeft - distance * DRAG_SPEED;
  }

  /**
   * Leaves hasMoved as it is, because the click event comes after mouseup and still needs it. The
   * next grab resets it.
   */
  private release(): void {
    if (!this.isComputer()) return;
    this.isMouseDown = false;
    this.strip.style.cursor = 'grab';
  }

  private ignoreClickAfterDrag(event: MouseEvent): void {
    // `detail` is 0 for clicks made with the keyboard.
    if (!this.hasMoved || !event.detail) return;
    event.preventDefault();
    event.stopPropagation();
  }

  private turn(event: WheelEvent): void {
    if (!this.isComputer()) return;
    event.preventDefault();
    // An ordinary wheel only has a deltaY, which is turned into sideways scrolling. A sideways
    // movement takes precedence.
    this.strip.scrollLeft += event.deltaX || event.deltaY;
  }
}
