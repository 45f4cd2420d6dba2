import { computed, effect, inject, linkedSignal, Signal, untracked, WritableSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';

export interface SearchInUrl {
  /** What stands in the search box. */
  readonly text: WritableSignal<string>;
  /** What is searched for: the address's `search`. */
  readonly term: Signal<string>;
  readonly isTooShort: Signal<boolean>;
  clear(): void;
}

/**
 * The search of a list that its address remembers. Once typing rests, the address takes the text over, as one step of
 * the browser's history however often it changes. `changes` are further query keys that a new search sets.
 */
export function searchInUrl({ shortest = 1, typingPause = 400, changes = {} as Params } = {}): SearchInUrl {
  const router = inject(Router);
  const route = inject(ActivatedRoute);
  const query = toSignal(route.queryParamMap, { requireSync: true });
  const term = computed(() => query().get('search') ?? '');
  /** What the address has from here: it mustn't undo what has been typed since. */
  let written: string | undefined;
  const text = linkedSignal<string, string>({
    source: term,
    computation: (current, before) => (before && current === written ? before.value : current),
  });

  const searchFor = async (wanted: string) => {
    if (wanted === untracked(term)) return;
    written = wanted;
    await router.navigate([], {
      relativeTo: route,
      queryParams: { ...changes, search: wanted || null },
      queryParamsHandling: 'merge',
      replaceUrl: !!untracked(term),
    });
    // From now on the address changes by the browser's own buttons alone, and the box follows it.
    untracked(text);
    if (written === wanted) written = undefined;
  };
  effect((onCleanup) => {
    const typed = text();
    if (typed && typed.length < shortest) return;
    const timer = setTimeout(() => {
      // The browser's own buttons may just have put another text in its place.
      if (typed === untracked(text)) void searchFor(typed);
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
