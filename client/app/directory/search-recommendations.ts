/*
 * Turns the typed term into rows of specialties and doctors, or lists recent choices while the box
 * is empty. A term must first settle for a short pause; then found() searches the loaded doctors,
 * limits() caps each result group and groups() drops the empty ones. The flags for loading, no
 * history and no result derive from the same signals, so at most one of them is true. A click is
 * sent to analytics and saved in the search history, and a specialty is also emitted to the
 * parent.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { EmptyState } from '@app/kit/empty-state';
import { LoadFailure } from '@app/kit/load-failure';
import { Loader } from '@app/kit/loader';
import { DisplayCityPipe } from '@app/pipes/display-city.pipe';
import { JoinedPipe } from '@app/pipes/joined.pipe';
import { SpecialtyIconsPipe } from '@app/pipes/specialty-icons.pipe';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { AnalyticsAction, AnalyticsFields, analyticsAction } from '@app/services/analytics-fields';
import type { SearchedDoctor } from '@model/contract/directory';
import type { SpecialtiesMappings } from '@model/records/settings-record';
import { CategoryRecommendation, DoctorRecommendation, getSearchRecommendations } from '@model/rules/search';
import { searchType, SHOW_SEARCH_LIMIT, SHOW_SEARCH_TOTAL_LIMIT } from '@model/tables/limits';
import { autoDoctor } from '@model/tables/pseudo-doctors';
import { doctorProperties } from './doctor-properties';
import { SearchHistory } from './search-history';
import { SearchedDoctors } from './searched-doctors';

type Item = CategoryRecommendation | DoctorRecommendation<SearchedDoctor>;

interface Group {
  title: string;
  items: Item[];
  limit: number;
  /**
   * Absent for recent choices. showMore() uses it both as the event name and to tell which limit
   * to raise.
   */
  showMore?: 'Show More Categories' | 'Show More Doctors';
}

/**
 * Each new term restarts the pause: changes at 0, 100 and 250 ms lead to one search at about 550
 * ms.
 */
const TYPING_PAUSE_MS = 300;

/** Limits how many specialties and doctors appear before a click on "show more". */
export function shownAtFirst(categories: number, doctors: number): { categories: number; doctors: number } {
  const shown = { categories: SHOW_SEARCH_LIMIT, doctors: SHOW_SEARCH_LIMIT };
  // A short group leaves its spare rows to the other. With no specialties, doctors may fill the
  // whole SHOW_SEARCH_TOTAL_LIMIT. If both groups are short, only this first branch runs.
  if (categories < SHOW_SEARCH_LIMIT) shown.doctors = SHOW_SEARCH_TOTAL_LIMIT - categories;
  else if (doctors < SHOW_SEARCH_LIMIT) shown.categories = SHOW_SEARCH_TOTAL_LIMIT - doctors;
  return shown;
}

/** Shows the search results. While the search box is empty, shows recent choices. */
@Component({
  selector: 'search-recommendations',
  templateUrl: './search-recommendations.html',
  styleUrl: './search-recommendations.css',
  imports: [
    EmptyState,
    LoadFailure,
    RouterLink,
    TranslatePipe,
    Loader,
    DisplayCityPipe,
    JoinedPipe,
    SpecialtyIconsPipe,
    DoctorPortrait,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SearchRecommendationsComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly searchHistory = inject(SearchHistory);
  private readonly translate = inject(TranslateService);

  readonly searchTerm = input('');
  readonly specialtiesMappingsSettings = input<SpecialtiesMappings>();
  /** Emits the clicked specialty. The link itself opens the specialty. */
  readonly onSelectSpecialty = output<string>();

  protected readonly autoDoctorId = autoDoctor._id;
  /** The search runs in the browser, so it loads the whole list of doctors. */
  protected readonly doctors = inject(SearchedDoctors).get();
  private readonly settledTerm = signal('');
  /**
   * An empty box never counts as typing, so clearing it brings back the recent choices without
   * waiting for the pause.
   */
  private readonly isTyping = computed(() => !!this.searchTerm() && this.searchTerm() !== this.settledTerm());

  protected readonly found = computed(() =>
    getSearchRecommendations(
      this.settledTerm(),
      this.doctors.value(),
      this.specialtiesMappingsSettings(),
      (name) => this.translate.instant(name),
    ),
  );
  /**
   * Writable, so that showMore() can raise a limit, yet computed anew when found() changes. A new
   * search therefore starts collapsed again.
   */
  private readonly limits = linkedSignal(() => {
    const { categories, doctors } = this.found();
    // Until doctors have loaded, reserve space for them.
    return shownAtFirst(categories.length, this.doctors.value() ? doctors.length : SHOW_SEARCH_LIMIT);
  });

  private readonly ownerId = computed(() => this.accounts.user()?._id);
  /**
   * A separate computed, so that history() depends on whether there is a term and not on each
   * keystroke.
   */
  private readonly isTermEmpty = computed(() => !this.searchTerm());
  /** The user's recent choices. A click doesn't update the visible list, so that no row moves. */
  private readonly history = computed(() => {
    const doctors = this.doctors.value();
    // Read only to register the dependency: the entries below are untracked, so without this line
    // a change of account would leave the previous user's choices on screen.
    this.ownerId();
    if (!this.isTermEmpty() || !doctors) return [];
    return untracked(() => this.searchHistory.entries()).flatMap(({ categoryName, doctorId }): Item[] => {
      if (categoryName) return [{ type: searchType.CATEGORY, categoryName }];
      // History entries hold just the doctor's id. A doctor who is no longer in the list is left
      // out.
      const doctor = doctors.find(({ _id }) => _id === doctorId);
      return doctor ? [{ type: searchType.DOCTOR, doctor }] : [];
    });
  });

  protected readonly groups = computed(() => {
    const groups: Group[] = this.isTermEmpty()
      ? [{ title: 'Căutări recente', items: this.history(), limit: Infinity }]
      : [
          {
            title: 'Specialități medicale',
            items: this.found().categories,
            limit: this.limits().categories,
            showMore: 'Show More Categories',
          },
          {
            title: 'Doctori',
            items: this.found().doctors,
            limit: this.limits().doctors,
            showMore: 'Show More Doctors',
          },
        ];
    // While the user types, the rows would belong to the previous term, so none are shown.
    return this.isTyping() ? [] : groups.filter(({ items }) => items.length);
  });
  /**
   * A reload with doctors already cached doesn't count as loading, so the old rows stay visible
   * meanwhile.
   */
  protected readonly isLoading = computed(
    () => this.isTyping() || (this.doctors.isLoading() && !this.doctors.value()),
  );
  protected readonly isWithoutHistory = computed(
    () => this.isTermEmpty() && !this.isLoading() && !this.doctors.hasFailed() && !this.groups().length,
  );
  /**
   * Excludes a failed load, which would otherwise be shown and logged as a search without results.
   */
  protected readonly isWithoutResult = computed(
    () => !this.isTermEmpty() && !this.isLoading() && !this.doctors.hasFailed() && !this.groups().length,
  );

  constructor() {
    // Reload the cached doctors when the search opens.
    if (!this.doctors.isLoading()) void this.doctors.reload();
    // The cleanup runs before the next term's effect and on destruction, so an outdated timer
    // can't set settledTerm.
    effect((onCleanup) => {
      const term = this.searchTerm();
      const timer = setTimeout(() => this.settledTerm.set(term), TYPING_PAUSE_MS);
      onCleanup(() => clearTimeout(timer));
    });
    // Logs once each time the flag turns true. Typing on resets the flag, so a second fruitless
    // term is logged too.
    effect(() => {
      if (this.isWithoutResult()) this.log('No Search Results', {});
    });
  }

  protected showMore({ showMore, items }: Group): void {
    const group = showMore === 'Show More Doctors' ? 'doctors' : 'categories';
    // Raises one limit to the group's full length and keeps the other.
    this.limits.update((limits) => ({ ...limits, [group]: items.length }));
    this.log(showMore!, {});
  }

  /**
   * Needs no navigation of its own. Doctors return early, because only a specialty is emitted to
   * the parent.
   */
  protected clickOnSearchObject(item: Item): void {
    this.analytics.logFbSearch(item);
    if (item.type === searchType.DOCTOR) {
      const { type, doctor } = item;
      this.searchHistory.record({ type, doctorId: doctor._id });
      this.log(
        'Select Doctor Recommendation',
        doctorProperties(doctor),
        analyticsAction`doctorId: ${{ doctorId: doctor._id }}`,
      );
      return;
    }
    const { categoryName } = item;
    this.searchHistory.record(item);
    this.log(
      'Select Doctor Specialty Recommendation',
      { specialty: categoryName },
      analyticsAction`specialty: ${{ specialty: categoryName }}`,
    );
    this.onSelectSpecialty.emit(categoryName);
  }

  /**
   * The properties go only to segmentTrack and the action only to Google Analytics, so a detail
   * needed in both must be passed twice.
   */
  private log(event: string, properties: AnalyticsFields, action?: AnalyticsAction): void {
    this.analytics.segmentTrack(event, properties);
    this.analytics.logToGoogleAnalytics(event, action);
  }
}
