import { computed, linkedSignal, Signal, signal, WritableSignal } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import { stringify } from '@model/ddp/ejson';
import type { SortOrder } from '@model/rules/sort-order';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';
import { Collection, Condition, Identified, liveQuery } from './collection';
import { subscribeTo } from './subscribe-to';

interface PagedList<T> {
  /** Undefined until the first page is here. A list that grows stays as it is until its next page is here. */
  readonly records: Signal<readonly T[] | undefined>;
  /** What shows is what was wanted before, until what is wanted now is here. */
  readonly isFormer: Signal<boolean>;
  readonly isLoading: Signal<boolean>;
  readonly hasFailed: Signal<boolean>;
  readonly hasMore: Signal<boolean>;
  /** How many records there are, as far as that is known: "12", "20+"; empty while they are on their way. */
  readonly found: Signal<string>;
  showMore(): void;
}

interface ListRequest<T extends Identified, N extends PublicationName> {
  publication: N;
  /** What the publication is asked for, given how many records are wanted; null: nothing yet. */
  args(limit: number): Parameters<Publications[N]> | null;
  records: Collection<T>;
  /**
   * Which records are the list's own, where other subscriptions bring records of the same collection. Without it, the
   * list is what the platform has sent, by whatever rule.
   */
  belongs?: Condition<T>;
  order: SortOrder<T>;
  /** Another list keeps the former one in sight until it is here. */
  keepsFormer?: boolean;
  /** How many records are wanted, where that is to outlive the component. */
  limit?: WritableSignal<number>;
  /** How many records are added at a time. */
  pageSize?: number;
}

interface ShownList<T> {
  name: string;
  records?: readonly T[];
}

/** A live list that grows a page at a time, for as long as the calling component lives. */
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
  /** The same for every length of one list. */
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
    hasFailed: subscription.isRefused,
    hasMore,
    found: computed(() => (subscription.ready() ? `${shown()?.length}${hasMore() ? '+' : ''}` : '')),
    showMore: () => limit.update((count) => count + pageSize),
  };
}
