/*
 * Renders one page of a PDF document into a canvas that exists only while the element is on
 * screen. Two observers write visibility and width into signals, and an effect turns these into a
 * delayed drawing or an empty element. The aspect ratio on the host keeps the page's place in the
 * layout while there is no canvas.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
} from '@angular/core';
import type { PDFPageProxy, RenderTask } from 'pdfjs-dist/legacy/build/pdf.mjs';

/** Some phones refuse larger canvases. */
const MAX_PIXELS = 16_000_000;

/** Draws a PDF page only while visible: the canvases of a long document can exceed a phone's memory. */
@Component({
  selector: 'pdf-page',
  template: '',
  host: { '[style.aspect-ratio]': 'size().width / size().height' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PdfPageComponent {
  readonly page = input.required<PDFPageProxy>();
  protected readonly size = computed(() => this.page().getViewport({ scale: 1 }));

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isOnScreen = signal(false);
  private readonly width = signal(0);
  private drawing: RenderTask | undefined;

  constructor() {
    // One callback can bring several queued changes, and only the last tells the current state.
    const screen = new IntersectionObserver((entries) => this.isOnScreen.set(entries.at(-1)!.isIntersecting));
    const room = new ResizeObserver(([entry]) => this.width.set(entry!.contentRect.width));
    screen.observe(this.element);
    room.observe(this.element);
    inject(DestroyRef).onDestroy(() => {
      screen.disconnect();
      room.disconnect();
    });

    effect((onCleanup) => {
      // Read here because the effect doesn't track signals that are read later, in the timer.
      const width = this.width();
      if (!this.isOnScreen()) return this.element.replaceChildren();
      // Draw again only when the width has stopped changing, for example after a pinch zoom.
      const settled = setTimeout(() => this.draw(width), this.element.hasChildNodes() ? 150 : 0);
      onCleanup(() => {
        clearTimeout(settled);
        this.drawing?.cancel();
      });
    });
  }

  private draw(width: number): void {
    const { width: pageWidth, height: pageHeight } = this.size();
    // On a screen with a pixel ratio of 2, a 600 × 800 page shown 400 pixels wide gets the scale
    // 400 / 600 * 2 = 1.33. The second value, here 5.77, caps the canvas at MAX_PIXELS.
    const scale = Math.min(
      (width / pageWidth) * devicePixelRatio,
      Math.sqrt(MAX_PIXELS / (pageWidth * pageHeight)),
    );
    const viewport = this.page().getViewport({ scale });
    const canvas = document.createElement('canvas');
    canvas.width = viewport.width;
    canvas.height = viewport.height;
    this.drawing = this.page().render({ canvas, viewport });
    // The previous canvas stays until the new one is complete, so the page doesn't flash. A
    // cancelled drawing rejects the promise, and that is ignored.
    this.drawing.promise.then(
      () => this.element.replaceChildren(canvas),
      () => undefined,
    );
  }
}
