import { computed, effect, inject, Signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { SearchInUrl, searchInUrl } from '@app/services/search-in-url';

export type Filter<Choice extends string = string> = {
  name: string;
  /** The text of each choice. A choice without a text isn't offered. */
  choices: Record<Choice, string>;
  /** Returns true if the filter can be used with these values of the other filters. */
  isOffered?(values: Partial<Record<string, string | null>>): boolean;
} & ({ fallback: Choice; isOptional?: false } | { fallback?: Choice; isOptional: true });

type Filters = Record<string, Filter>;
export type ValuesOf<F extends Filters> = {
  [Key in keyof F]: F[Key] extends { name: string; isOptional?: false }
    ? keyof F[Key]['choices'] & string
    : string | null;
};

export interface FiltersInUrl<F extends Filters> {
  readonly filters: F;
  readonly chosen: Signal<ValuesOf<F>>;
  /** The values for loading the list. Undefined until all defaults are in the URL. */
  readonly values: Signal<(ValuesOf<F> & { search: string }) | undefined>;
  /** The page number, from 1. */
  readonly page: Signal<number>;
  readonly search: SearchInUrl;
  choose(key: keyof F & string, choice: string): void;
  goToPage(page: number): void;
}

/**
 * Keeps the filters, the search and the page number of a list in the URL. Choosing a filter returns to the first page,
 * and with `clearsSearch` also clears the search.
 */
export function filtersInUrl<F extends Filters>(filters: F, { clearsSearch = false } = {}): FiltersInUrl<F> {
  const router = inject(Router);
  const route = inject(ActivatedRoute);
  const query = toSignal(route.queryParamMap, { requireSync: true });
  const search = searchInUrl({ changes: { page: 1 } });

  const valueOf = (key: string) => {
    const { choices, fallback, isOptional } = filters[key]!;
    const value = query().get(key);
    return isOptional || (value !== null && Object.hasOwn(choices, value)) ? value : fallback;
  };
  const pageNumber = computed(() => {
    const page = parseInt(query().get('page') ?? '', 10);
    return page >= 1 ? page : undefined;
  });
  const values = computed(
    () =>
      ({
        ...Object.fromEntries(Object.keys(filters).map((key) => [key, valueOf(key)])),
        search: query().get('search') ?? '',
      }) as ValuesOf<F> & { search: string },
  );
  const isComplete = computed(
    () => !!pageNumber() && Object.entries(values()).every(([key, value]) => query().get(key) === value),
  );
  const go = (queryParams: Params, replaceUrl = false) =>
    void router.navigate([], { relativeTo: route, queryParams, replaceUrl });

  effect(() => {
    if (isComplete()) return;
    const queryParams = { ...values(), page: pageNumber() ?? 1 };
    untracked(() => go(queryParams, true));
  });

  return {
    filters,
    chosen: values,
    values: computed(() => (isComplete() ? values() : undefined)),
    page: computed(() => pageNumber() ?? 1),
    search,
    choose(key, choice) {
      const next: Partial<Record<string, string | null>> = { ...values(), [key]: choice };
      for (const [other, { isOffered, fallback }] of Object.entries(filters)) {
        if (isOffered && !filters[key]!.isOffered) next[other] = fallback;
      }
      if (clearsSearch) next['search'] = '';
      const offered = Object.entries(next).filter(([other]) => filters[other]?.isOffered?.(next) ?? true);
      go({ ...Object.fromEntries(offered), page: 1 });
    },
    goToPage: (page) =>
      void router.navigate([], { relativeTo: route, queryParams: { page }, queryParamsHandling: 'merge' }),
  };
}
