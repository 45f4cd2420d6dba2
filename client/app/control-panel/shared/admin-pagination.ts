/*
 * Page navigation for the lists of the control panel. pageLinks picks the page numbers to offer,
 * and the component renders them as buttons, or as a single "page n" text on narrow screens. It
 * doesn't change the page itself: it emits the wanted number, and the parent passes it back
 * through currentPage.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';

const MAX_PAGE_LINKS = 7;
/**
 * Negative, so it can't be mistaken for a page number.
 */
const ELLIPSIS = -1;

/** Returns the page numbers to link, with `ELLIPSIS` for gaps. */
export function pageLinks(pageCount: number, currentPage: number): number[] {
  // Up to 7 pages are all linked; a count of 0 gives an empty list.
  if (pageCount <= MAX_PAGE_LINKS) return Array.from({ length: pageCount }, (_, at) => at + 1);
  // Covers pages 1 to 4, whose neighbours all lie within the first five links.
  if (currentPage <= MAX_PAGE_LINKS - 3) return [1, 2, 3, 4, 5, ELLIPSIS, pageCount];
  // Covers the last three pages, and also a current page beyond the end: page 12 of 10 shows 1, a
  // gap and 6 to 10.
  if (currentPage > pageCount - 3) {
    return [1, ELLIPSIS, ...[4, 3, 2, 1, 0].map((before) => pageCount - before)];
  }
  // Reached only from page 5 up to the fourth from the end, so the neighbours never repeat the
  // first or last link: page 5 of 8 gives 4, 5, 6 between the gaps.
  return [1, ELLIPSIS, currentPage - 1, currentPage, currentPage + 1, ELLIPSIS, pageCount];
}

@Component({
  selector: 'admin-pagination',
  template: `
    <nav class="ui pagination menu pressed-often" aria-label="Pagini">
      <button
        type="button"
        class="item"
        title="Înapoi"
        [disabled]="currentPage() <= 1"
        (click)="selectPage(currentPage() - 1)"
      >
        <i class="left chevron icon" aria-hidden="true"></i>
        înapoi
      </button>
      <span class="narrow active item" title="pagina {{ currentPage() }}">pagina {{ currentPage() }}</span>
      @for (page of pages(); track $index) {
        @if (page === ELLIPSIS) {
          <span class="wide disabled item">...</span>
        } @else {
          <button
            type="button"
            class="wide item"
            [class.active]="page === currentPage()"
            [title]="page"
            [attr.aria-label]="'pagina ' + page"
            [attr.aria-current]="page === currentPage() ? 'page' : null"
            (click)="selectPage(page)"
          >
            {{ page }}
          </button>
        }
      }
      <button
        type="button"
        class="item"
        title="Înainte"
        [disabled]="currentPage() >= (pageCount() ?? 0)"
        (click)="selectPage(currentPage() + 1)"
      >
        înainte
        <i class="right chevron icon" aria-hidden="true"></i>
      </button>
    </nav>
  `,
  styles: `
    :host {
      display: block;
      text-align: center;
    }
    .right.icon {
      margin: 0 0 0 0.35rem;
    }
    @media (max-width: 767px) {
      .wide {
        display: none;
      }
    }
    @media (min-width: 768px) {
      .narrow {
        display: none;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminPaginationComponent {
  /**
   * Repeated as a member because the template can't see constants of the module.
   */
  protected readonly ELLIPSIS = ELLIPSIS;
  readonly currentPage = input.required<number>();
  readonly pageCount = input<number>();
  readonly onPageChanged = output<number>();

  /**
   * Keeps the previous links while the page count is missing or 0, so the navigation doesn't
   * vanish during a reload. Before the first count the list is empty.
   */
  protected readonly pages = linkedSignal<number[] | undefined, number[]>({
    source: computed(() => (this.pageCount() ? pageLinks(this.pageCount()!, this.currentPage()) : undefined)),
    computation: (links, before) => links ?? before?.value ?? [],
  });

  /**
   * Ignores pages out of range. While the count is unknown the upper limit is 0, so clicks on
   * links kept from before do nothing.
   */
  protected selectPage(page: number): void {
    if (page >= 1 && page <= (this.pageCount() ?? 0)) this.onPageChanged.emit(page);
  }
}
