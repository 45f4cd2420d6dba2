import { computed, linkedSignal, Signal } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import type { Collection, Identified } from '@app/data/collection';
import { recordsPage } from '@app/data/records-page';
import { Filter, FiltersInUrl, filtersInUrl, ValuesOf } from './filters-in-url';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import type { SortOrder } from '@model/rules/sort-order';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';

type Filters = Record<string, Filter>;

export interface PanelList<T, F extends Filters = Filters> extends FiltersInUrl<F> {
  /** The records of the visible page. Undefined until a page has loaded. */
  readonly records: Signal<readonly T[] | undefined>;
  readonly pageCount: Signal<number | undefined>;
  /** The number of records as text: "12", or "20+" if more pages may follow. Empty until a page has loaded. */
  readonly found: Signal<string>;
  /** True while new records are loading and the previous records are still visible. */
  readonly isFormer: Signal<boolean>;
  count(): void;
}

interface ListRequest<
  T extends Identified,
  F extends Filters,
  P extends PublicationName,
  C extends MethodName,
> {
  filters: F;
  /** True if a click on a filter also clears the search text. */
  clearsSearch?: boolean;
  publication: P;
  args(values: ValuesOf<F> & { search: string }, skip: number, limit: number): Parameters<Publications[P]>;
  count: C;
  countArgs(values: ValuesOf<F> & { search: string }): Parameters<Methods[C]>;
  records: Collection<T>;
  /** Returns true for records of this list. Needed if other subscriptions load records into the same collection. */
  belongs?(record: T, values: ValuesOf<F> & { search: string }, page: number): boolean;
  order?: SortOrder<T>;
}

/** Creates the list for a `<panel-table>`. The filters, the search and the page are in the URL. */
export function panelList<
  T extends Identified,
  const F extends Filters,
  P extends PublicationName,
  C extends MethodName,
>({
  filters,
  clearsSearch,
  publication,
  args,
  count,
  countArgs,
  records,
  belongs,
  order,
}: ListRequest<T, F, P, C>): PanelList<T, F> {
  const address = filtersInUrl(filters, { clearsSearch });
  const { values, page } = address;
  const shown = recordsPage({
    publication,
    args: () => {
      const wanted = values();
      return wanted ? args(wanted, (page() - 1) * DEFAULT_PAGE_SIZE, DEFAULT_PAGE_SIZE) : null;
    },
    records,
    belongs: (record) => {
      const wanted = values();
      return !belongs || (wanted && belongs(record, wanted, page()));
    },
    order,
  });
  const visibleIds = computed(() => (shown() ?? []).map(({ _id }) => _id).join());
  const total = methodResource(
    count,
    () => {
      const wanted = values();
      return wanted && shown() && !shown.isFormer() ? countArgs(wanted) : null;
    },
    { reloadOn: visibleIds },
  );
  return {
    ...address,
    records: shown,
    // Keeps the previous number of pages while the new number is loading.
    pageCount: linkedSignal<number | undefined, number | undefined>({
      source: computed(() => total.value() as number | undefined),
      computation: (found, before) =>
        found === undefined ? before?.value : Math.ceil(found / DEFAULT_PAGE_SIZE),
    }),
    found: computed(() => {
      const here = shown()?.length;
      if (here === undefined) return '';
      return `${(page() - 1) * DEFAULT_PAGE_SIZE + here}${here < DEFAULT_PAGE_SIZE ? '' : '+'}`;
    }),
    isFormer: shown.isFormer,
    count: () => void total.reload(),
  };
}
