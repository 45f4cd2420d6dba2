import { inject, Injectable, signal, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { DEFAULT_PAGE_SIZE, QuestionFilter, questionFilters } from '@model/tables/limits';

/** Where the user left the conversations list. */
export interface ConversationsListState {
  prevFilter: QuestionFilter | '';
  /** How many conversations the list holds; it grows as the user scrolls. */
  prevLimit: number;
  /** The window's scroll offset, in pixels. */
  prevScroll: number;
}

@Injectable({ providedIn: 'root' })
export class DataService {
  private readonly role = inject(Accounts).role;
  private readonly state = signal(this.initialState());
  readonly currentDataSource = this.state.asReadonly();

  changeFilter(prevFilter: ConversationsListState['prevFilter']): void {
    this.state.update((state) => ({ ...state, prevFilter }));
  }

  changeLimit(prevLimit: number): void {
    this.state.update((state) => ({ ...state, prevLimit }));
  }

  changeScroll(prevScroll: number): void {
    this.state.update((state) => ({ ...state, prevScroll }));
  }

  reset(): void {
    this.state.set(this.initialState());
  }

  getDefaultFilter(): ConversationsListState['prevFilter'] {
    const role = untracked(this.role);
    if (role === 'patient') return questionFilters.PATIENT;
    return role === 'doctor' ? questionFilters.DOCTOR_ASSIGNED : '';
  }

  private initialState(): ConversationsListState {
    return { prevFilter: this.getDefaultFilter(), prevLimit: DEFAULT_PAGE_SIZE, prevScroll: 0 };
  }
}
