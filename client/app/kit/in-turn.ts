import {
  afterNextRender,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injectable,
  Injector,
  input,
  OnInit,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';

/** So many that a phone still answers to a tap in between. */
const ROWS_PER_FRAME = 5;

/** Which rows are still to be drawn, and how high they were when they were last seen. */
@Injectable({ providedIn: 'root' })
class Rows {
  readonly heights = new Map<string, number>();
  private readonly injector = inject(Injector);
  private readonly waiting = new Set<InTurnDirective>();
  private readonly sizes = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const row = this.drawn.get(target);
      // What is hidden has no height.
      if (row && borderBoxSize[0]?.blockSize) this.heights.set(row.inTurn(), borderBoxSize[0].blockSize);
    }
  });
  private readonly drawn = new Map<Element, InTurnDirective>();

  add(row: InTurnDirective): void {
    if (!this.waiting.size) afterNextRender({ read: () => this.drawNear() }, { injector: this.injector });
    this.waiting.add(row);
  }

  remove(row: InTurnDirective): void {
    this.waiting.delete(row);
    this.drawn.delete(row.element);
    this.sizes.unobserve(row.element);
  }

  /**
   * First what is in sight, then what is near it, too. All places are read before a row is drawn, so that the browser
   * lays the page out once.
   */
  private drawNear(further = 0): void {
    const reach = further ? innerHeight / 2 : 0;
    [...this.waiting]
      .filter((row) => isWithin(row.element, reach) || this.wouldMoveReader(row))
      .forEach((row) => this.draw(row));
    [...this.waiting].slice(0, further).forEach((row) => this.draw(row));
    if (this.waiting.size) requestAnimationFrame(() => this.drawNear(ROWS_PER_FRAME));
  }

  /** Safari lets what is seen jump when a row above it needs another room than it was given. */
  private wouldMoveReader({ element, inTurn }: InTurnDirective): boolean {
    const isAbove = element.getBoundingClientRect().bottom < 0;
    return isAbove && !this.heights.has(inTurn()) && !CSS.supports('overflow-anchor', 'auto');
  }

  private draw(row: InTurnDirective): void {
    this.waiting.delete(row);
    this.drawn.set(row.element, row);
    this.sizes.observe(row.element);
    row.draw();
  }
}

/** No further from what is seen than so many pixels. */
function isWithin(element: Element, reach: number): boolean {
  const { top, bottom, height } = element.getBoundingClientRect();
  return height > 0 && bottom > -reach && top < innerHeight + reach;
}

/**
 * A row of a long list, by its name. All rows have their room at once, but only those near the screen are drawn with
 * it; the others follow a few at a time, since hundreds at once would hold up a phone. Whoever comes back to the list
 * finds it as high as it was.
 *
 *     <li [inTurn]="record._id">
 *       <record-row *whenDrawn [record]="record" />
 *     </li>
 *
 * The list's `--row-height` says how high a row usually is.
 */
@Directive({ selector: '[inTurn]' })
export class InTurnDirective implements OnInit {
  readonly inTurn = input.required<string>();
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
    const height = this.rows.heights.get(this.inTurn());
    this.element.style.minHeight = height ? `${height}px` : 'var(--row-height)';
  }

  hold(content: WhenDrawnDirective): void {
    if (this.isDrawn) content.draw();
    else this.contents.push(content);
  }

  draw(): void {
    this.isDrawn = true;
    this.element.style.minHeight = '';
    this.contents.splice(0).forEach((content) => content.draw());
  }
}

/** What a row of `inTurn` shows once it is drawn. */
@Directive({ selector: '[whenDrawn]' })
export class WhenDrawnDirective {
  private readonly container = inject(ViewContainerRef);
  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);

  constructor() {
    inject(InTurnDirective).hold(this);
  }

  draw(): void {
    this.container.createEmbeddedView(this.template);
  }
}
