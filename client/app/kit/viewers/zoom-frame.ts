/*
 * Touch events update the stored pinch and the `zoom` model; an effect after rendering then writes
 * the zoom to the `--zoom` style property and corrects the scroll position. A parent that sets
 * `zoom` takes the same second step, so buttons and gestures share one path.
 */
import { afterRenderEffect, Directive, ElementRef, inject, model } from '@angular/core';

interface Pinch {
  spread: number;
  x: number;
  y: number;
}

/**
 * Gives undefined unless exactly two fingers touch, so a third finger interrupts the gesture.
 */
function pinchOf([one, other, third]: Iterable<Touch>): Pinch | undefined {
  if (!one || !other || third) return undefined;
  return {
    spread: Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY),
    x: (one.clientX + other.clientX) / 2,
    y: (one.clientY + other.clientY) / 2,
  };
}

/** Enlarges its content by `zoom`, which a pinch gesture changes too. Larger content can be scrolled. */
@Directive({ selector: '[zoomFrame]', host: { class: 'zoom-frame', tabindex: '0' } })
export class ZoomFrameDirective {
  readonly zoom = model(1);

  private readonly frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private pinch: Pinch | undefined;
  /**
   * The zoom last applied, needed to work out the growth at the next change.
   */
  private shownZoom = 1;

  constructor() {
    for (const event of ['touchstart', 'touchmove', 'touchend'] as const) {
      // `passive: false` is required for `preventDefault` in `follow` to take effect.
      this.frame.addEventListener(event, (touch) => this.follow(touch), { passive: false });
    }
    afterRenderEffect(() => this.show(this.zoom()));
  }

  private follow(event: TouchEvent): void {
    const before = this.pinch;
    const pinch = (this.pinch = pinchOf(event.touches));
    if (!pinch) return;
    event.preventDefault();
    // Compares with the previous event, not the gesture's start, so the ratios multiply up step by
    // step.
    if (before) this.zoom.update((zoom) => Math.max((zoom * pinch.spread) / before.spread, 1));
  }

  /** Applies the zoom. The point between the fingers stays in place, or else the centre of the frame. */
  private show(zoom: number): void {
    const { frame, pinch } = this;
    const { left, top, width, height } = frame.getBoundingClientRect();
    const x = pinch ? pinch.x - left : width / 2;
    const y = pinch ? pinch.y - top : height / 2;
    const growth = zoom / this.shownZoom;
    const { scrollLeft, scrollTop } = frame;
    this.shownZoom = zoom;
    frame.style.setProperty('--zoom', String(zoom));
    // At zoom 1 to 2, with no scroll and x = 200, this scrolls to (0 + 200) × 2 − 200 = 200.
    frame.scrollTo((scrollLeft + x) * growth - x, (scrollTop + y) * growth - y);
  }
}
