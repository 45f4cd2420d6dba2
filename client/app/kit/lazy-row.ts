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

/** So many rows get their room in a frame. */
const ROOMS_PER_FRAME = 60;
/** So many that a phone still answers to a tap in between, and scrolls smoothly. */
const ROWS_PER_FRAME = 5;
/** In this time, in milliseconds, a frame draws more of what is in sight. */
const DRAWING_TIME = 20;
/** In place of a distance: Safari lets what is seen jump when a row above it needs another room than it was given. */
const MOVES_READER = -1;

/** Which rows are still to be drawn, and how high they were when they were last seen. */
@Injectable({ providedIn: 'root' })
class Rows {
  readonly heights = new Map<string, number>();
  private readonly injector = inject(Injector);
  private readonly waiting = new Set<LazyRowDirective>();
  private readonly sizes = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const row = this.drawn.get(target);
      // What is hidden has no height.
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

  /**
   * First what is in sight, then what is near it, then the rest. All places are read before a row is drawn, so that the
   * browser lays the page out once.
   */
  private drawNext(): void {
    const rows = [...this.waiting].map((row) => ({ row, distance: this.distanceOf(row) }));
    const start = performance.now();
    rows.sort((one, other) => one.distance - other.distance);
    for (const [index, { row, distance }] of rows.entries()) {
      const hasTime = distance === 0 && performance.now() - start < DRAWING_TIME;
      if (index >= ROWS_PER_FRAME && !hasTime && distance !== MOVES_READER) break;
      this.draw(row);
    }
    if (this.waiting.size) requestAnimationFrame(() => this.drawNext());
  }

  /** From what is seen, in pixels. */
  private distanceOf({ element, lazyRow }: LazyRowDirective): number {
    const { top, bottom, height } = element.getBoundingClientRect();
    if (!height) return Number.MAX_VALUE;
    if (bottom >= 0) return Math.max(0, top - innerHeight);
    return this.heights.has(lazyRow()) || CSS.supports('overflow-anchor', 'auto') ? -bottom : MOVES_READER;
  }

  private draw(row: LazyRowDirective): void {
    this.waiting.delete(row);
    this.drawn.set(row.element, row);
    this.sizes.observe(row.element);
    row.draw();
  }
}

/**
 * A row of a long list, by a name that no other list has. All rows have their room at once, but only those near the
 * screen are drawn with it; the others follow a few at a time, since hundreds at once would hold up a phone. Whoever comes
 * back to the list finds it as high as it was.
 *
 *     <li [lazyRow]="record._id">
 *       <record-row *whenDrawn [record]="record" />
 *     </li>
 *
 * The list's `--row-height` says how high a row usually is. Once a row was seen, it has its own.
 */
@Directive({ selector: '[lazyRow]' })
export class LazyRowDirective implements OnInit {
  readonly lazyRow = input.required<string>();
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly rows = inject(Rows);
  /** No signal: each row would have the whole list looked through again. */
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
        // Now, so that `drawNext` can tell how long a row takes.
        view.detectChanges();
      } catch (error) {
        // A record that can't be drawn takes nothing but its own row.
        console.error(error);
        view.destroy();
      }
    }
  }
}

/** What a row of `lazyRow` shows once it is drawn. */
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

/**
 * The records of a list of hundreds for its `@for`: `atFirst` so many, and the others in the next frames, since even the
 * room of a row takes time to make.
 */
export function growingList<T>(records: () => readonly T[], atFirst: () => number): Signal<readonly T[]> {
  const limit = linkedSignal(atFirst);
  afterRenderEffect(() => {
    const count = limit();
    if (count < records().length) requestAnimationFrame(() => limit.set(count + ROOMS_PER_FRAME));
  });
  return computed(() => records().slice(0, limit()));
}
