import { computed, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { DEFAULT_PAGE_SIZE, QuestionFilter, questionFilters } from '@model/tables/limits';

/** Where the user left the conversations list. */
export interface ConversationsListState {
  prevFilter: QuestionFilter | '';
  /** What was searched for. */
  prevSearch: string;
  /** How many conversations the list holds; it grows as the user scrolls. */
  prevLimit: number;
  /** The window's scroll offset, in pixels. */
  prevScroll: number;
}

@Injectable({ providedIn: 'root' })
export class DataService {
  private readonly accounts = inject(Accounts);
  /** Nobody finds what another user has searched for. */
  private readonly left = linkedSignal<string | null, Omit<ConversationsListState, 'prevLimit'>>({
    source: this.accounts.userId,
    computation: () => this.initialState(),
  });
  /** How many conversations are wanted. */
  readonly limit = signal(DEFAULT_PAGE_SIZE);
  readonly currentDataSource = computed(() => ({ ...this.left(), prevLimit: this.limit() }));

  changeFilter(prevFilter: ConversationsListState['prevFilter']): void {
    this.left.update((state) => ({ ...state, prevFilter }));
  }

  changeSearch(prevSearch: string): void {
    this.left.update((state) => ({ ...state, prevSearch }));
  }

  changeLimit(prevLimit: number): void {
    this.limit.set(prevLimit);
  }

  changeScroll(prevScroll: number): void {
    this.left.update((state) => ({ ...state, prevScroll }));
  }

  reset(): void {
    this.left.set(this.initialState());
    this.limit.set(DEFAULT_PAGE_SIZE);
  }

  getDefaultFilter(): ConversationsListState['prevFilter'] {
    const role = untracked(this.accounts.role);
    if (role === 'patient') return questionFilters.PATIENT;
    return role === 'doctor' ? questionFilters.DOCTOR_ASSIGNED : '';
  }

  private initialState() {
    return { prevFilter: this.getDefaultFilter(), prevSearch: '', prevScroll: 0 };
  }
}
