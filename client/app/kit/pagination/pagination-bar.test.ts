/*
 * Tests the pagination bar through the real router, since the current page comes from the URL.
 * Each case opens an address with a given number of items, and `barAt` condenses the rendered
 * links into one line of text, so that order, highlighting and missing URLs are compared at once.
 */
import { ChangeDetectionStrategy, Component, inject, InjectionToken } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { PaginationBarComponent } from './pagination-bar';

/**
 * Lets each case choose the item count, although the router creates the screen.
 */
const TOTAL = new InjectionToken<number>('total');

@Component({
  template: '<pagination-bar path="/news" [totalItems]="total" />',
  imports: [PaginationBarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class NewsScreen {
  readonly total = inject(TOTAL);
}

/** Returns the links as text: "(x)" has no URL, "-x" looks disabled, "*x" is the current page. */
async function barAt(address: string, total: number): Promise<string> {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: 'news', component: NewsScreen }]),
      { provide: TOTAL, useValue: total },
    ],
  });
  const { routeNativeElement } = await RouterTestingHarness.create(address);
  return [...routeNativeElement!.querySelectorAll('a')]
    .map((link) => {
      const text = link.hasAttribute('href') ? link.textContent : `(${link.textContent})`;
      // Checked before `active`, so a link with both classes would appear as disabled.
      if (link.classList.contains('disabled')) return `-${text}`;
      return link.classList.contains('active') ? `*${text}` : text;
    })
    .join(' ');
}

describe('pagination bar', () => {
  // Each row has an address, an item count and the expected bar. With 10 items per page, 25 items
  // make 3 pages and 200 make 20.
  it.each([
    ['an empty list has no page links', '/news', 0, ''],
    ['a single page has no links to other pages', '/news', 7, '-Prima -(Înapoi) *1 -(Înainte) -Ultima'],
    ['on the last page, "next" is disabled', '/news?page=3', 25, 'Prima Înapoi 1 2 *3 -(Înainte) -Ultima'],
    [
      'page 15 of 20 has links to pages 10 to 19',
      '/news?page=15',
      200,
      'Prima Înapoi 10 11 12 13 14 *15 16 17 18 19 Înainte Ultima',
    ],
    ['beyond the last page, no page is highlighted', '/news?page=9', 25, 'Prima Înapoi 1 2 3 Înainte Ultima'],
    ['an invalid page number leads to page 1', '/news?page=x', 15, '-Prima -(Înapoi) *1 2 Înainte Ultima'],
  ])('%s', async (_rule, address, total, bar) => {
    expect(await barAt(address, total)).toBe(bar);
  });

  it('page links keep the other query parameters of the URL', async () => {
    // Only the rendered page matters here, not the returned text.
    await barAt('/news?page=2&filter=new', 40);
    const links = [...document.querySelectorAll('pagination-bar a')];
    // From page 2, "next" must change `page` to 3 and leave `filter` as it is.
    expect(links.find((link) => link.textContent === 'Înainte')?.getAttribute('href')).toBe(
      '/news?page=3&filter=new',
    );
  });
});
