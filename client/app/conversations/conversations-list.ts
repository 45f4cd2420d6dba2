import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { ActivatedRoute, Params, Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { EmptyPlace } from '@app/kit/empty-place';
import { Loader } from '@app/kit/loader';
import { NearEndDirective } from '@app/kit/near-end';
import { Accounts } from '@app/data/accounts';
import { liveQuery } from '@app/data/collection';
import { Questions } from '@app/data/collections';
import { PlatformConnection, Subscription } from '@app/data/platform-connection';
import { DataService } from '@app/services/data.service';
import { HelpersService } from '@app/services/helpers.service';
import { navigateWhen } from '@app/services/navigate-when';
import type { Question } from '@model/records/question';
import { DEFAULT_PAGE_SIZE, QuestionFilter, questionFilters } from '@model/tables/limits';
import { ConversationPreviewComponent } from './conversation-preview';
import { NoQuestions } from './no-questions';

const { PATIENT, DOCTOR_ASSIGNED, DOCTOR_ANSWERED } = questionFilters;

/** A text that has rested this long, in milliseconds, is what the user searches for. */
const TYPING_PAUSE = 500;
const SHORTEST_SEARCH = 3;

/**
 * The user's conversations, the last changed first. The address tells the doctor's tab and the search;
 * `DataService` remembers where the user was, for the way back from a conversation.
 */
@Component({
  selector: 'conversations-list',
  templateUrl: './conversations-list.html',
  styleUrl: './conversations-list.css',
  imports: [
    EmptyPlace,
    RouterLink,
    TranslatePipe,
    Loader,
    NearEndDirective,
    ConversationPreviewComponent,
    NoQuestions,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConversationsListComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly place = inject(DataService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);

  /** From the address, as is the search. */
  readonly filter = input<string>();
  readonly search = input<string>();

  protected readonly user = this.accounts.user;
  protected readonly loggedInAsDoctor = computed(() => this.accounts.role() === 'doctor');
  protected readonly tabs = [
    { filter: DOCTOR_ASSIGNED, name: 'În așteptare', icon: 'hourglass half' },
    { filter: DOCTOR_ANSWERED, name: 'Răspunse', icon: 'check' },
  ];
  protected readonly assignedQuestionsCount = signal(0);

  private readonly validFilters = computed((): QuestionFilter[] => {
    if (this.loggedInAsDoctor()) return [DOCTOR_ASSIGNED, DOCTOR_ANSWERED];
    return this.accounts.role() === 'patient' ? [PATIENT] : [];
  });
  /** The one that suits the user, whatever the address or the last user left. */
  protected readonly currentFilter = computed(() => {
    const { prevFilter } = this.place.currentDataSource();
    return this.validFilters().find((filter) => filter === prevFilter) ?? this.validFilters()[0];
  });
  private readonly limit = computed(() => this.place.currentDataSource().prevLimit);

  /** What is searched for; the address follows. */
  private readonly currentSearch = linkedSignal(() => this.search() ?? '');
  protected readonly isSearching = computed(() => !!this.currentSearch());
  /** The search box's text. */
  protected readonly searchValue = linkedSignal(() => this.currentSearch());
  protected readonly isTooShort = computed(
    () => !!this.searchValue() && this.searchValue().length < SHORTEST_SEARCH,
  );

  private readonly listName = computed(() => `${this.currentFilter()} ${this.currentSearch()}`);
  /** The list that the platform was asked for last. */
  private readonly asked = signal<{ name: string; subscription: Subscription } | undefined>(undefined);
  protected readonly loading = computed(
    () => this.asked()?.name !== this.listName() || !this.asked()!.subscription.ready(),
  );
  private readonly records = liveQuery(Questions, undefined, { updatedAt: -1 });
  /** Undefined until the list is here. A list that grows stays as it is until its next page is here. */
  protected readonly questions = linkedSignal<
    { name: string; records?: readonly Question[] },
    readonly Question[] | undefined
  >({
    source: () => ({ name: this.listName(), records: this.loading() ? undefined : this.records() }),
    computation: ({ name, records }, before) =>
      records ?? (before?.source.name === name ? before.value : undefined),
  });
  protected readonly hasMore = computed(
    () => !this.loading() && (this.questions()?.length ?? 0) >= this.limit(),
  );
  /** The search box stays while another list is on its way. */
  protected readonly isSearchable = linkedSignal<boolean | undefined, boolean>({
    source: () => this.isSearching() || (this.questions() && !!this.questions()!.length),
    computation: (isSearchable, before) => isSearchable ?? !!before?.value,
  });

  constructor() {
    inject(HelpersService).setMetaTags(
      'Întrebările mele | Kelvora',
      'Pe Kelvora poți pune întrebări text legate de sănătate.',
    );
    navigateWhen(
      () => this.user()?.adminProfile,
      () => this.router.navigate(['/control-panel/dashboard'], { replaceUrl: true }),
    );

    effect(() => {
      const asked = this.validFilters().find((filter) => filter === this.filter());
      untracked(() => this.place.changeFilter(asked ?? this.currentFilter() ?? ''));
    });
    navigateWhen(
      () => this.currentSearch() !== (this.search() ?? '') && { search: this.currentSearch() || null },
      (queryParams) => this.writeAddress(queryParams, 'merge'),
    );
    effect((onCleanup) => {
      const text = this.searchValue();
      const timer = setTimeout(() => this.searchFor(text), TYPING_PAUSE);
      onCleanup(() => clearTimeout(timer));
    });

    effect(() => this.ask(this.listName(), this.limit(), this.currentFilter()));
    inject(DestroyRef).onDestroy(() => this.asked()?.subscription.stop());
    effect(() => {
      if (this.loggedInAsDoctor() && this.questions()) untracked(() => this.countAssignedQuestions());
    });

    let { prevScroll } = this.place.currentDataSource();
    afterRenderEffect(() => {
      if (!prevScroll || !this.questions()?.length) return;
      scrollTo(0, prevScroll);
      prevScroll = 0;
    });
  }

  protected updateFilter(filter: QuestionFilter): void {
    if (filter === this.currentFilter()) return;
    this.currentSearch.set('');
    this.place.reset();
    this.place.changeFilter(filter);
    this.writeAddress({ filter });
  }

  protected removeSearch(): void {
    this.currentSearch.set('');
    this.place.changeLimit(DEFAULT_PAGE_SIZE);
  }

  protected onScrollToBottom(): void {
    this.place.changeLimit(this.limit() + DEFAULT_PAGE_SIZE);
  }

  /** The card's link leads there. */
  protected goToConversation(): void {
    this.place.changeScroll(scrollY);
  }

  private searchFor(text: string): void {
    if (text === this.currentSearch()) return;
    if (!text) this.removeSearch();
    else if (text.length >= SHORTEST_SEARCH) this.currentSearch.set(text);
  }

  private ask(name: string, limit: number, filter: QuestionFilter | undefined): void {
    if (!filter) return;
    untracked(() => {
      const earlier = this.asked();
      // Another list comes once the records of this one are gone, so that the two are never mixed.
      if (earlier?.name !== name) earlier?.subscription.stop();
      const subscription = this.connection.subscribe('questions', limit, filter, this.currentSearch());
      earlier?.subscription.stop();
      this.asked.set({ name, subscription });
    });
  }

  private countAssignedQuestions(): void {
    this.connection.call('assignedQuestionsCount').then(
      (count) => this.assignedQuestionsCount.set(count),
      () => undefined,
    );
  }

  /** Tabs and searches belong to one visit of the list: the browser's way back leads out of it. */
  private writeAddress(queryParams: Params, queryParamsHandling?: 'merge'): void {
    void this.router.navigate([], {
      relativeTo: this.route,
      queryParams,
      queryParamsHandling,
      replaceUrl: true,
    });
  }
}
