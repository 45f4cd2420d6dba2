import {
  afterEveryRender,
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  untracked,
} from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Questions } from '@app/data/collections';
import { loadMoreList } from '@app/data/load-more-list';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { EmptyState } from '@app/kit/empty-state';
import { LazyRowDirective, WhenDrawnDirective } from '@app/kit/lazy-row';
import { Loader } from '@app/kit/loader';
import { NearEndDirective } from '@app/kit/near-end';
import { cachedForUser } from '@app/services/cached-for-user';
import { DataService } from '@app/services/data.service';
import { HelpersService } from '@app/services/helpers.service';
import { navigateWhen } from '@app/services/navigate-when';
import { SearchBox } from '@app/services/search-box';
import { searchInUrl } from '@app/services/search-in-url';
import { WaitingQuestions } from '@app/services/waiting-questions';
import { isWaitingFor } from '@model/rules/awaited-answers';
import { DEFAULT_PAGE_SIZE, QuestionFilter, questionFilters } from '@model/tables/limits';
import { lastChangedFirst } from '@model/rules/sort-order';
import { ConversationPreviewComponent } from './conversation-preview';
import { NoQuestions } from './no-questions';

const { PATIENT, DOCTOR_ASSIGNED, DOCTOR_ANSWERED } = questionFilters;
const filtersOf = { patient: [PATIENT], doctor: [DOCTOR_ASSIGNED, DOCTOR_ANSWERED], admin: [] };

@Component({
  selector: 'conversations-list',
  templateUrl: './conversations-list.html',
  styleUrl: './conversations-list.css',
  imports: [
    EmptyState,
    RouterLink,
    TranslatePipe,
    LazyRowDirective,
    Loader,
    NearEndDirective,
    SearchBox,
    ConversationPreviewComponent,
    NoQuestions,
    WhenDrawnDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class ConversationsListComponent {
  private readonly accounts = inject(Accounts);
  private readonly dataService = inject(DataService);
  private readonly router = inject(Router);
  private readonly waiting = inject(WaitingQuestions);

  readonly filter = input<string>();

  protected readonly user = this.accounts.user;
  protected readonly loggedInAsDoctor = computed(() => this.accounts.role() === 'doctor');
  protected readonly tabs = [
    { filter: DOCTOR_ASSIGNED, name: 'În așteptare', icon: 'hourglass half' },
    { filter: DOCTOR_ANSWERED, name: 'Răspunse', icon: 'check' },
  ];
  protected readonly assignedQuestionsCount = this.waiting.count;

  /** The filter in the URL, or the default filter if the URL has none for the user's role. */
  protected readonly currentFilter = computed(() => {
    const filters: QuestionFilter[] = filtersOf[this.accounts.role() ?? 'admin'];
    return filters.find((filter) => filter === this.filter()) ?? filters[0];
  });
  protected readonly search = searchInUrl({ shortest: 3, typingPause: 500 });

  protected readonly list = loadMoreList({
    publication: 'questions',
    args: (limit) => (this.currentFilter() && [limit, this.currentFilter()!, this.search.term()]) || null,
    records: Questions,
    order: lastChangedFirst,
    limit: this.dataService.limit,
  });
  /**
   * The last question of each conversation, and earlier questions that the user must still answer. `list` also contains
   * the other questions, because `hasMore` counts all questions that the server has sent.
   */
  protected readonly conversations = computed(() =>
    this.list
      .records()
      ?.filter(
        (question) => !Questions.get(question.childId) || isWaitingFor(question, this.accounts.userId()!),
      ),
  );
  /**
   * True once the patient's loaded questions have carried different names. Stays true during a search, which may find the
   * questions of only one person. Anonymous questions count as another name.
   */
  protected readonly hasSeveralNames = cachedForUser('several-names', () => {
    const names = this.list.records()?.map(({ patientDetails }) => patientDetails?.nickname);
    return (this.accounts.role() === 'patient' && new Set(names).size > 1) || undefined;
  });
  /** Keeps its last value while conversations load, so that the search box doesn't disappear. */
  protected readonly isSearchable = linkedSignal<boolean | undefined, boolean>({
    source: () => !!this.search.term() || (this.list.records() && !!this.list.records()!.length),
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
    effect(() => this.dataService.changeFilter(this.currentFilter() ?? ''));
    let searched = '';
    effect(() => {
      const term = this.search.term();
      if (searched && !term) this.dataService.changeLimit(DEFAULT_PAGE_SIZE);
      searched = term;
      this.dataService.changeSearch(term);
    });
    effect(() => {
      if (this.list.records()) untracked(() => this.waiting.countAgain());
    });

    const { prevLink } = this.dataService.currentDataSource();
    let { prevScroll } = this.dataService.currentDataSource();
    afterRenderEffect(() => {
      if (!prevScroll || !this.list.records()?.length) return;
      scrollTo(0, prevScroll);
      prevScroll = 0;
    });
    if (!prevLink) return;
    const awaited = afterEveryRender(() => {
      const card = document.querySelector<HTMLElement>(`main a[href="${prevLink}"]`);
      if (!card) return;
      awaited.destroy();
      // Don't move the focus if the user has already focused something else.
      if (document.activeElement!.matches('body, h1')) card.focus({ preventScroll: true });
    });
  }

  protected updateFilter(filter: QuestionFilter): void {
    if (filter === this.currentFilter()) return;
    this.dataService.reset();
    this.search.text.set('');
    void this.router.navigate(['/conversations'], { queryParams: { filter } });
  }

  /** Only stores the position in the list, because the link itself opens the conversation. */
  protected goToConversation({ currentTarget }: Event): void {
    this.dataService.changeScroll(scrollY, (currentTarget as Element).getAttribute('href')!);
  }
}
