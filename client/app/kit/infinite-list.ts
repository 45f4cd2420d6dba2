import { computed, Signal, signal } from '@angular/core';

const AT_ONCE = 40;

interface LongList<T> {
  readonly drawn: Signal<readonly T[]>;
  readonly hasMore: Signal<boolean>;
  showMore(): void;
}

/**
 * Returns the part of a long list to draw, which grows as the user scrolls. `fromEnd` starts with the last items.
 *
 *     protected readonly rows = infiniteList(this.records);
 *
 *     @for (record of rows.drawn(); track record._id) { … }
 *     @if (rows.hasMore()) {
 *       <li (nearEnd)="rows.showMore()"></li>
 *     }
 */
export function infiniteList<T>(
  items: () => readonly T[],
  { fromEnd = false, atOnce = AT_ONCE } = {},
): LongList<T> {
  const limit = signal(atOnce);
  return {
    drawn: computed(() => (fromEnd ? items().slice(-limit()) : items().slice(0, limit()))),
    hasMore: computed(() => items().length > limit()),
    showMore: () => limit.update((count) => count + atOnce),
  };
}
