/*
 * Shows a row of links to the pages of a long list, with the current page read from the URL and
 * the total count passed in by the parent. Whenever either changes, the links are computed again
 * through PagerService and the template redraws them. A click changes the `page` query parameter
 * and keeps the others, which in turn updates the current page.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { pageInUrl } from '@app/kit/pagination/page-in-url';
import { PagerService } from '@app/kit/pagination/pager.service';

interface PageLink {
  text: string;
  /** Without a page number, the text isn't a link. */
  page?: number;
  isDisabled?: boolean;
  isActive?: boolean;
  isWideOnly?: boolean;
}

@Component({
  selector: 'pagination-bar',
  template: `
    @if (links().length) {
      <nav class="ui pagination menu pressed-often" [attr.aria-label]="'Pagini' | i18n">
        @for (link of links(); track link.text) {
          <a
            class="item"
            queryParamsHandling="merge"
            [routerLink]="link.page ? path() : null"
            [queryParams]="{ page: link.page }"
            [class.active]="link.isActive"
            [class.disabled]="link.isDisabled"
            [class.wide-only]="link.isWideOnly"
            [attr.aria-current]="link.isActive ? 'page' : null"
            (click)="scrollToTop()"
            >{{ link.text | i18n }}</a
          >
        }
      </nav>
    }
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }
    @container (max-width: 46rem) {
      .wide-only {
        display: none;
      }
    }
  `,
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaginationBarComponent {
  private readonly pagerService = inject(PagerService);

  readonly path = input.required<string>();
  readonly totalItems = input<number | null>();

  private readonly currentPage = pageInUrl();

  /**
   * Runs on each click in the bar, since changing a query parameter would otherwise leave the
   * reader at the bottom of the new list.
   */
  protected scrollToTop(): void {
    scrollTo(0, 0);
  }

  protected readonly links = computed((): PageLink[] => {
    const page = this.currentPage();
    // A total that is null or not yet set counts as 0 items.
    const { pages, totalPages } = this.pagerService.getPager(this.totalItems() ?? 0, page);
    // The empty array makes the template leave out the whole `nav`.
    if (!pages.length) return [];
    // On page 1 of 3, "Înapoi" gets no page number and "Înainte" gets 2. On page 3, "Înainte" gets
    // none, so neither can lead outside 1 to 3.
    const isFirst = page === 1;
    const isLast = page === totalPages;
    return [
      { text: 'Prima', page: 1, isDisabled: isFirst, isWideOnly: true },
      { text: 'Înapoi', page: isFirst ? undefined : page - 1, isDisabled: isFirst },
      ...pages.map((number) => ({
        text: String(number),
        page: number,
        isActive: number === page,
        isWideOnly: number !== page,
      })),
      { text: 'Înainte', page: isLast ? undefined : page + 1, isDisabled: isLast },
      { text: 'Ultima', page: totalPages, isDisabled: isLast, isWideOnly: true },
    ];
  });
}
