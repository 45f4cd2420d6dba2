import { computed, linkedSignal, Signal, signal, WritableSignal } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import { stringify } from '@model/ddp/ejson';
import type { SortOrder } from '@model/rules/sort-order';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';
import { Collection, Condition, Identified, liveQuery } from './collection';
import { subscribeTo } from './subscribe-to';

interface PagedList<T> {
  /** Undefined while no page has loaded. */
  readonly records: Signal<readonly T[] | undefined>;
  /** True while the previous list is still visible. */
  readonly isFormer: Signal<boolean>;
  readonly isLoading: Signal<boolean>;
  readonly hasMore: Signal<boolean>;
  /** The number of records, such as "12" or "20+". May be empty. */
  readonly found: Signal<string>;
  showMore(): void;
}

interface ListRequest<T extends Identified, N extends PublicationName> {
  publication: N;
  /** Returns the subscription's arguments for `limit` records, or null to load nothing yet. */
  args(limit: number): Parameters<Publications[N]> | null;
  records: Collection<T>;
  /** Selects the list's records. Needed if the collection also contains records of other lists. */
  belongs?: Condition<T>;
  order: SortOrder<T>;
  keepsFormer?: boolean;
  limit?: WritableSignal<number>;
  pageSize?: number;
}

interface ShownList<T> {
  name: string;
  records?: readonly T[];
}

export function loadMoreList<T extends Identified, N extends PublicationName>({
  publication,
  args,
  records,
  belongs,
  order,
  keepsFormer = false,
  pageSize = DEFAULT_PAGE_SIZE,
  limit = signal(pageSize),
}: ListRequest<T, N>): PagedList<T> {
  const name = computed(() => stringify(args(0)));
  const subscription = subscribeTo(publication, () => args(limit()), { list: name });
  const own = liveQuery(records, belongs, order);
  const list = linkedSignal<ShownList<T>, ShownList<T>>({
    source: () => ({ name: name(), records: subscription.ready() ? own().slice(0, limit()) : undefined }),
    computation: (now, before) =>
      !now.records && before && (keepsFormer || before.value.name === now.name) ? before.value : now,
  });
  const shown = computed(() => list().records);
  const hasMore = computed(() => subscription.ready() && (shown()?.length ?? 0) >= limit());
  return {
    records: shown,
    isFormer: computed(() => !!shown() && list().name !== name()),
    isLoading: computed(() => !subscription.ready() && !subscription.isRefused()),
    hasMore,
    found: computed(() => (subscription.ready() ? `${shown()?.length}${hasMore() ? '+' : ''}` : '')),
    showMore: () => limit.update((count) => count + pageSize),
  };
}
