import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { BreakpointService } from '@app/kit/breakpoint.service';

type Span = Pick<DOMRect, 'left' | 'right'>;

const FAINTEST = 0.5;

/** How strongly an item of a strip shows: by the share of it that is inside the strip. */
export function opacityWithin(strip: Span, item: Span): number {
  if (item.left >= strip.left && item.right <= strip.right) return 1;
  const visible = item.right > strip.right ? strip.right - item.left : item.right - strip.left;
  return Math.max(FAINTEST, visible / (item.right - item.left));
}

/** Pauses in scrolling shorter than this, in milliseconds, belong to the same scroll. */
const QUIET = 25;
/** The content moves this much faster than the mouse that drags it. */
const DRAG_SPEED = 2;

/**
 * A strip that scrolls sideways: its items fade at the edges, and on wide screens a mouse can drag it and
 * its wheel turns it.
 */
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
    let quiet: ReturnType<typeof setTimeout> | undefined;
    // Plain listeners: nothing of the screen has to be redrawn for these.
    strip.addEventListener('scroll', () => {
      clearTimeout(quiet);
      quiet = setTimeout(() => this.fade(), QUIET);
    });
    strip.addEventListener('focusin', (event) => this.bringIntoView(event.target as HTMLElement));
    strip.addEventListener('mousedown', (event) => this.grab(event));
    strip.addEventListener('mousemove', (event) => this.drag(event));
    strip.addEventListener('mouseup', () => this.release());
    strip.addEventListener('mouseleave', () => this.release());
    strip.addEventListener('click', (event) => this.ignoreAfterDrag(event), { capture: true });
    strip.addEventListener('wheel', (event) => this.turn(event), { passive: false });
    if (this.isComputer()) strip.style.cursor = 'grab';
    // Measuring before the browser has laid out the page would make it do so twice.
    const room = new ResizeObserver(() => this.fade());
    room.observe(strip);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(quiet);
      room.disconnect();
    });
  }

  private fade(): void {
    const strip = this.strip.getBoundingClientRect();
    const items = [...this.strip.querySelectorAll<HTMLElement>('.item')];
    const opacities = items.map((item) => opacityWithin(strip, item.getBoundingClientRect()));
    items.forEach((item, at) => (item.style.opacity = String(opacities[at])));
  }

  /**
   * Browsers leave an item where it is as soon as a part of it shows. One that is being pressed must stay there, or the
   * click would miss it.
   */
  private bringIntoView(item: HTMLElement): void {
    if (!item.matches(':focus-visible')) return;
    item.scrollIntoView({ block: 'nearest', inline: 'center' });
  }

  private grab(event: MouseEvent): void {
    if (!this.isComputer()) return;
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
    this.hasMoved ||= Math.abs(distance) > 3;
    this.strip.scrollLeft = this.scrollLeft - distance * DRAG_SPEED;
  }

  private release(): void {
    if (!this.isComputer()) return;
    this.isMouseDown = false;
    this.strip.style.cursor = 'grab';
  }

  /** The click that ends a drag chooses none of the items. */
  private ignoreAfterDrag(event: MouseEvent): void {
    // A click of the keyboard has no presses to count.
    if (!this.hasMoved || !event.detail) return;
    event.preventDefault();
    event.stopPropagation();
  }

  private turn(event: WheelEvent): void {
    if (!this.isComputer()) return;
    event.preventDefault();
    this.strip.scrollLeft += event.deltaX || event.deltaY;
  }
}
