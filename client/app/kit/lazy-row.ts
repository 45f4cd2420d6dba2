import {
  afterNextRender,
  afterRenderEffect,
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  EmbeddedViewRef,
  inject,
  Injectable,
  Injector,
  input,
  linkedSignal,
  OnInit,
  Signal,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';

const ADDED_ROWS_PER_FRAME = 60;
const ROWS_PER_FRAME = 5;
const DRAWING_TIME_MS = 20;
/** Marks rows that can't wait: in Safari, the page can jump when a row above the viewport is drawn later. */
const DRAW_AT_ONCE = -1;

/** Draws the rows of long lists in portions, one portion per animation frame, and remembers their heights. */
@Injectable({ providedIn: 'root' })
class Rows {
  readonly heights = new Map<string, number>();
  private readonly injector = inject(Injector);
  private readonly waiting = new Set<LazyRowDirective>();
  private readonly sizes = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const row = this.drawn.get(target);
      // Hidden rows have the height 0.
      if (row && borderBoxSize[0]?.blockSize) this.heights.set(row.lazyRow(), borderBoxSize[0].blockSize);
    }
  });
  private readonly drawn = new Map<Element, LazyRowDirective>();

  add(row: LazyRowDirective): void {
    if (!this.waiting.size) afterNextRender({ read: () => this.drawNext() }, { injector: this.injector });
    this.waiting.add(row);
  }

  remove(row: LazyRowDirective): void {
    this.waiting.delete(row);
    this.drawn.delete(row.element);
    this.sizes.unobserve(row.element);
  }

  /** Measures the rows before drawing the nearest, because measuring between drawings would be slow. */
  private drawNext(): void {
    const rows = [...this.waiting].map((row) => ({ row, distance: this.distanceOf(row) }));
    const start = performance.now();
    rows.sort((one, other) => one.distance - other.distance);
    for (const [index, { row, distance }] of rows.entries()) {
      const hasTime = distance === 0 && performance.now() - start < DRAWING_TIME_MS;
      if (index >= ROWS_PER_FRAME && !hasTime && distance !== DRAW_AT_ONCE) break;
      this.draw(row);
    }
    if (this.waiting.size) requestAnimationFrame(() => this.drawNext());
  }

  private distanceOf({ element, lazyRow }: LazyRowDirective): number {
    const { top, bottom, height } = element.getBoundingClientRect();
    if (!height) return Number.MAX_VALUE;
    if (bottom >= 0) return Math.max(0, top - innerHeight);
    return this.heights.has(lazyRow()) || CSS.supports('overflow-anchor', 'auto') ? -bottom : DRAW_AT_ONCE;
  }

  private draw(row: LazyRowDirective): void {
    this.waiting.delete(row);
    this.drawn.set(row.element, row);
    this.sizes.observe(row.element);
    row.draw();
  }
}

/**
 * A row of a long list. The content is drawn a few rows per frame, usually the visible rows first.
 * The key must be unique in the application: the height of a drawn row is remembered under this key.
 *
 *     <li [lazyRow]="record._id">
 *       <record-row *whenDrawn [record]="record" />
 *     </li>
 *
 * Rows that were never drawn take the height `--row-height`, which the list sets.
 */
@Directive({ selector: '[lazyRow]' })
export class LazyRowDirective implements OnInit {
  readonly lazyRow = input.required<string>();
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly rows = inject(Rows);
  /** Not a signal, so that a change doesn't start change detection for the whole list. */
  private isDrawn = false;
  private readonly contents: WhenDrawnDirective[] = [];

  constructor() {
    this.rows.add(this);
    inject(DestroyRef).onDestroy(() => this.rows.remove(this));
  }

  ngOnInit(): void {
    const height = this.rows.heights.get(this.lazyRow());
    if (height) this.element.style.setProperty('--row-height', `${height}px`);
    this.element.style.minHeight = 'var(--row-height)';
  }

  hold(content: WhenDrawnDirective): void {
    if (this.isDrawn) content.draw();
    else this.contents.push(content);
  }

  draw(): void {
    this.isDrawn = true;
    this.element.style.minHeight = '';
    for (const content of this.contents.splice(0)) {
      const view = content.draw();
      try {
        // Render now, so that `drawNext` can measure the time.
        view.detectChanges();
      } catch (error) {
        console.error(error);
        view.destroy();
      }
    }
  }
}

@Directive({ selector: '[whenDrawn]' })
export class WhenDrawnDirective {
  private readonly container = inject(ViewContainerRef);
  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);

  constructor() {
    inject(LazyRowDirective).hold(this);
  }

  draw(): EmbeddedViewRef<unknown> {
    return this.container.createEmbeddedView(this.template);
  }
}

/** Returns the first `atFirst` records, then more in each frame: creating hundreds of rows at once blocks the page. */
export function growingList<T>(records: () => readonly T[], atFirst: () => number): Signal<readonly T[]> {
  const limit = linkedSignal(atFirst);
  afterRenderEffect(() => {
    const count = limit();
    if (count < records().length) requestAnimationFrame(() => limit.set(count + ADDED_ROWS_PER_FRAME));
  });
  return computed(() => records().slice(0, limit()));
}
