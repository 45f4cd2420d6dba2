import { computed, effect, inject, linkedSignal, Signal, WritableSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';

export interface SearchInUrl {
  readonly text: WritableSignal<string>;
  readonly term: Signal<string>;
  readonly isTooShort: Signal<boolean>;
  clear(): void;
}

/**
 * Stores the search text of a list in the URL after a pause in typing. `changes` are further query parameters to set
 * with each new search.
 */
export function searchInUrl({ shortest = 1, typingPause = 400, changes = {} as Params } = {}): SearchInUrl {
  const router = inject(Router);
  const route = inject(ActivatedRoute);
  const query = toSignal(route.queryParamMap, { requireSync: true });
  const term = computed(() => query().get('search') ?? '');
  /** The search that is being written to the URL. It mustn't replace newer text in the search field. */
  let written: string | undefined;
  const text = linkedSignal<string, string>({
    source: term,
    computation: (current, before) => (before && current === written ? before.value : current),
  });

  const searchFor = async (wanted: string) => {
    if (wanted === term()) return;
    written = wanted;
    await router.navigate([], {
      relativeTo: route,
      queryParams: { ...changes, search: wanted || null },
      queryParamsHandling: 'merge',
      replaceUrl: !!term(),
    });
    // Evaluate `text` before `written` is reset, because its computation uses `written`.
    text();
    if (written === wanted) written = undefined;
  };
  effect((onCleanup) => {
    const typed = text();
    // A search during a navigation would cancel the navigation.
    if (router.currentNavigation() || (typed && typed.length < shortest)) return;
    const timer = setTimeout(() => {
      // Don't search for a text that "back" or "forward" has already replaced.
      if (typed === text()) void searchFor(typed);
    }, typingPause);
    onCleanup(() => clearTimeout(timer));
  });
  return {
    text,
    term,
    isTooShort: computed(() => !!text() && text().length < shortest),
    clear: () => {
      text.set('');
      void searchFor('');
    },
  };
}
