import { computed, Signal, signal } from '@angular/core';

/** More than fits on a screen, and few enough to be drawn in a moment. */
const AT_ONCE = 40;

interface LongList<T> {
  readonly drawn: Signal<readonly T[]>;
  readonly hasMore: Signal<boolean>;
  showMore(): void;
}

/**
 * A list of perhaps thousands, of which so much is drawn as its reader has come to. A thread is read `fromEnd`; large
 * rows are drawn fewer `atOnce`.
 *
 *     protected readonly rows = longList(this.records);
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
