import { computed, effect, inject, Signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { SearchInUrl, searchInUrl } from './search-in-url';

/** One way to narrow a list down. */
export interface Filter<Choice extends string = string> {
  /** What its choices are about, for those who listen. */
  name: string;
  /** What can be chosen, with the texts on the buttons. What has no text counts too, but has no button. */
  choices: Record<Choice, string>;
  /** Is chosen at first, where the address has to name one of the choices. */
  fallback?: Choice;
  /** The address needn't name a choice: what it holds, if anything, is for the platform to understand. */
  isOptional?: boolean;
  /** Whether the filter makes sense beside the others, as they are chosen. */
  isOffered?(values: Partial<Record<string, string | null>>): boolean;
}

type Filters = Record<string, Filter>;
export type ValuesOf<F extends Filters> = {
  [Key in keyof F]: F[Key] extends { name: string; isOptional?: false }
    ? keyof F[Key]['choices'] & string
    : string | null;
};

export interface FiltersInUrl<F extends Filters> {
  readonly filters: F;
  /** What is chosen; the address may still lack some of it. */
  readonly chosen: Signal<ValuesOf<F>>;
  /** What to list. Undefined until the address is complete. */
  readonly values: Signal<(ValuesOf<F> & { search: string }) | undefined>;
  /** From 1. */
  readonly page: Signal<number>;
  readonly search: SearchInUrl;
  choose(key: keyof F & string, choice: string): void;
  goToPage(page: number): void;
}

/**
 * The filters, the search and the page of a list, all kept in its address: a reload, a link and the way back show the
 * same. What the address lacks is filled in without a step of the history. Another choice starts at the first page, and
 * with `clearsSearch` without the search.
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
      const next: Partial<Record<string, string | null>> = { ...untracked(values), [key]: choice };
      // What is offered only beside some choices starts anew with them.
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
