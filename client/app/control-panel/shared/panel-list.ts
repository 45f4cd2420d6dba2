import { computed, linkedSignal, Signal } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import type { Collection, Identified } from '@app/data/collection';
import { recordsPage } from '@app/data/records-page';
import { Filter, FiltersInUrl, filtersInUrl, ValuesOf } from '@app/services/filters-in-url';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import type { SortOrder } from '@model/rules/sort-order';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';

type Filters = Record<string, Filter>;

export interface PanelList<T, F extends Filters = Filters> extends FiltersInUrl<F> {
  /** The page that the address names; undefined until the first is here. */
  readonly records: Signal<readonly T[] | undefined>;
  readonly pageCount: Signal<number | undefined>;
  /** How many records have been found so far: "12", "20+"; empty until that is known. */
  readonly found: Signal<string>;
  /** What is shown belongs to the former choice, and the next page is on its way. */
  readonly isFormer: Signal<boolean>;
  /** Counts again at once. */
  count(): void;
}

interface ListRequest<
  T extends Identified,
  F extends Filters,
  P extends PublicationName,
  C extends MethodName,
> {
  filters: F;
  /** Another choice empties the search box. */
  clearsSearch?: boolean;
  publication: P;
  args(values: ValuesOf<F> & { search: string }, skip: number, limit: number): Parameters<Publications[P]>;
  count: C;
  countArgs(values: ValuesOf<F> & { search: string }): Parameters<Methods[C]>;
  records: Collection<T>;
  /** Needed only where something else than the list brings records of the same collection. What came is the list. */
  belongs?(record: T, values: ValuesOf<F> & { search: string }, page: number): boolean;
  order?: SortOrder<T>;
}

/**
 * A list of the control panel, as its declaration: which records, which filters. `panel-table` shows it; its rules are
 * in `model/rules/panel-lists.ts`.
 */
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
  // Colleagues make the list longer and shorter.
  const listed = computed(() => (shown() ?? []).map(({ _id }) => _id).join());
  const total = methodResource(
    count,
    () => {
      const wanted = values();
      // Once its page is here: what that brings isn't news to count anew.
      return wanted && shown() && !shown.isFormer() ? countArgs(wanted) : null;
    },
    { reloadOn: listed },
  );
  return {
    ...address,
    records: shown,
    // The former number stays while the next one is on its way.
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
