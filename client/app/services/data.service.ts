/*
 * Remembers how the user left the conversations list: filter, search, scroll position and page
 * limit. The `change…` methods each replace one part, and `currentDataSource` joins the parts into
 * one object for readers.
 */
import { computed, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { DEFAULT_PAGE_SIZE, QuestionFilter, questionFilters } from '@model/tables/limits';

export interface ConversationsListState {
  prevFilter: QuestionFilter | '';
  prevSearch: string;
  prevLimit: number;
  prevScroll: number;
  prevLink?: string;
}

@Injectable({ providedIn: 'root' })
export class DataService {
  private readonly accounts = inject(Accounts);
  /** Reset when the user changes, so that nobody sees the former user's search. */
  private readonly listState = linkedSignal<string | null, Omit<ConversationsListState, 'prevLimit'>>({
    source: this.accounts.userId,
    // `initialState` reads the role. Without `untracked`, a change of role alone would also
    // discard the search and the filter.
    computation: () => untracked(() => this.initialState()),
  });
  readonly limit = signal(DEFAULT_PAGE_SIZE);
  readonly currentDataSource = computed(() => ({ ...this.listState(), prevLimit: this.limit() }));

  changeFilter(prevFilter: ConversationsListState['prevFilter']): void {
    this.listState.update((state) => ({ ...state, prevFilter }));
  }

  changeSearch(prevSearch: string): void {
    this.listState.update((state) => ({ ...state, prevSearch }));
  }

  changeLimit(prevLimit: number): void {
    this.limit.set(prevLimit);
  }

  /**
   * Leaving out `prevLink` clears the stored link.
   */
  changeScroll(prevScroll: number, prevLink?: string): void {
    this.listState.update((state) => ({ ...state, prevScroll, prevLink }));
  }

  reset(): void {
    this.listState.set(this.initialState());
    this.limit.set(DEFAULT_PAGE_SIZE);
  }

  /**
   * Returns an empty filter for visitors and for roles other than patient and doctor.
   */
  getDefaultFilter(): ConversationsListState['prevFilter'] {
    const role = this.accounts.role();
    if (role === 'patient') return questionFilters.PATIENT;
    return role === 'doctor' ? questionFilters.DOCTOR_ASSIGNED : '';
  }

  private initialState() {
    return { prevFilter: this.getDefaultFilter(), prevSearch: '', prevScroll: 0 };
  }
}
