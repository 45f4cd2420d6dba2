/*
 * Shows the directory's list: specialties, the doctors of one specialty, or the search. Clicks
 * mostly change the URL's query; the view and the store hold the state that results, and this
 * component reads it. It also measures the page to load further specialties. `leave` saves the
 * scroll position and the focused link under the view's name, and an effect after rendering
 * restores them through `enter`, so `leave` has to run while the old list is still displayed.
 */
import {
  afterNextRender,
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { allStyles } from '@app/kit/all-styles';
import { EmptyState } from '@app/kit/empty-state';
import { LoadFailure } from '@app/kit/load-failure';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { FadeVisibleItemsDirective } from '@app/kit/fade/fade-visible-items';
import { growingList, LazyRowDirective, WhenDrawnDirective } from '@app/kit/lazy-row';
import { Loader } from '@app/kit/loader';
import { FilterByPlatformTypePipe } from '@app/pipes/filter-by-platform-type.pipe';
import { SpecialtyIconsPipe } from '@app/pipes/specialty-icons.pipe';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { featureFlag } from '@app/services/feature-flag';
import { navigateWhen } from '@app/services/navigate-when';
import type { ListedDoctor } from '@model/contract/directory';
import { searchType } from '@model/tables/limits';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { PLATFORM_MAIN_TYPES, PlatformMainType } from '@model/tables/specialties';
import { DirectoryStore } from './directory-store';
import { BY_LIST, DirectoryQuery, DirectoryView, OVERVIEW } from './directory-view';
import { doctorProperties } from './doctor-properties';
import { DoctorRow } from './doctor-row';
import { DoctorsCategoryComponent } from './doctors-category';
import { dynamicResponseTime } from '@app/services/dynamic-response-time';
import { ListPlaces } from './list-places';
import { PseudoDoctorRow } from './pseudo-doctor-row';
import { SearchHistory } from './search-history';
import { SearchRecommendationsComponent } from './search-recommendations';

const SEARCH_REPORT_DELAY_MS = 1000;
/**
 * A lower bound: a smaller height means more rows, so the estimate below rather draws too many
 * than too few.
 */
const MIN_ROW_HEIGHT_PX = 80;

@Component({
  selector: 'doctors-list',
  templateUrl: './doctors-list.html',
  styleUrl: './doctors-list.css',
  imports: [
    EmptyState,
    LoadFailure,
    RouterLink,
    TranslatePipe,
    FadeVisibleItemsDirective,
    Loader,
    FilterByPlatformTypePipe,
    LazyRowDirective,
    SpecialtyIconsPipe,
    DoctorRow,
    DoctorsCategoryComponent,
    PseudoDoctorRow,
    SearchRecommendationsComponent,
    WhenDrawnDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorsListComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly injector = inject(Injector);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly searchHistory = inject(SearchHistory);
  private readonly isComputer = inject(BreakpointService).isComputer;
  protected readonly store = inject(DirectoryStore);
  protected readonly view = inject(DirectoryView);

  readonly initialDoctorCategory = input<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Whether any element had the focus when `leave` last ran.
   */
  private hadFocus = false;
  private hadMainType = false;
  private readonly places = inject(ListPlaces);
  private readonly scrollArea = viewChild.required<ElementRef<HTMLElement>>('scrollArea');
  /**
   * Undefined while the template doesn't show the strip of groups.
   */
  private readonly types = viewChild<ElementRef<HTMLElement>>('types');

  protected readonly mainTypes = PLATFORM_MAIN_TYPES;
  protected readonly showTypesMenuFlag = featureFlag('showTypesMenuFlag');
  protected readonly doctorsStatsFlag = featureFlag('doctorsStatsFlag');
  protected readonly byList = BY_LIST;

  protected readonly isAdmin = computed(() => this.accounts.role() === 'admin');
  protected readonly canManualSort = signal(false);

  /**
   * A group with a single specialty needs no list of specialties.
   */
  protected readonly isPlatformMainType = computed(() => this.view.mainType()?.categories.length === 1);

  protected readonly dynamicResponseTime = dynamicResponseTime(this.view.selectedCategory);
  /**
   * An undefined response time means that it isn't known yet. Waiting for it keeps the row of the
   * pseudo doctor from appearing after the others.
   */
  protected readonly isLoading = computed(
    () =>
      this.store.isLoading() || (!!this.view.selectedCategory() && this.dynamicResponseTime() === undefined),
  );
  /**
   * Enough rows to reach the bottom of the window at the saved position. With a `scrollTop` of
   * 1600 and a window of 800 pixels, that is 2400 / 80 = 30 rows. With fewer, the list would be
   * too short to scroll back there.
   */
  protected readonly doctors = growingList(this.store.currentListDoctors, () => {
    const { scrollTop = 0 } = this.places.get(this.view.name()) ?? {};
    return Math.ceil((scrollTop + innerHeight) / MIN_ROW_HEIGHT_PX);
  });
  protected readonly pseudoDoctors = computed(() => {
    if (this.view.isStart()) return [autoDoctor, interpretMedicalTestDoctor];
    const isOffered = !this.store.isEmpty() && !!this.dynamicResponseTime();
    // On narrow screens, a search text hides this row.
    return isOffered && (this.isComputer() || !this.view.searchText()) ? [dynamicDoctor] : [];
  });

  constructor() {
    // Forget the scroll positions, unless the user has returned with the browser's "back" or "forward".
    if (this.router.currentNavigation()?.trigger !== 'popstate') this.places.clear();
    this.report();
    let isNew = true;
    // Reports the list again when the browser's "back" or "forward" leads to its start. The first
    // run is skipped because the call above has already reported it. The comparison covers the
    // whole URL, so an address with a query doesn't match.
    effect(() => {
      const { trigger, finalUrl } = this.router.lastSuccessfulNavigation() ?? {};
      if (!isNew && trigger === 'popstate' && `${finalUrl}` === '/doctors/overview') this.report();
      isNew = false;
    });
    // Each change of the text cancels the former timer, so a search is logged only after the text
    // has stayed the same for a second.
    effect((onCleanup) => {
      const text = this.view.searchText();
      if (!text) return;
      const timer = setTimeout(() => this.logSearch(), SEARCH_REPORT_DELAY_MS);
      onCleanup(() => clearTimeout(timer));
    });
    navigateWhen(this.initialDoctorCategory, (category) => this.openInitialCategory(category));

    const created = new AbortController();
    // One abort removes both listeners.
    inject(DestroyRef).onDestroy(() => created.abort());
    // Listen without triggering change detection.
    const listening = { capture: true, passive: true, signal: created.signal };
    // Scroll events of an element don't bubble to the window, so only a capturing listener notices
    // the list's own column.
    for (const event of ['scroll', 'resize']) addEventListener(event, () => this.loadFurther(), listening);
    const isStyled = signal(false);
    void allStyles().then(() => isStyled.set(true));
    // Heights measured before the styles apply would be wrong. Reading the number of specialties
    // runs this again after each batch, so loading goes on until the list is long enough.
    afterRenderEffect(() => {
      if (isStyled() && this.store.numberOfCategories()) this.loadFurther();
    });
    afterRenderEffect(() => this.centerMainType());
    // Reads the name so that each change of list restores that list's own position.
    afterRenderEffect(() => {
      this.view.name();
      // Run again after loading, because an empty list can't restore its scroll position.
      this.isLoading();
      if (this.view.isListVisible()) this.enter();
    });
  }

  leave(): void {
    const { activeElement, body } = document;
    // The body is the active element when nothing has the focus.
    this.hadFocus = activeElement !== body;
    // A hidden list has no useful scroll position, and saving one would overwrite the position
    // from when it was visible.
    if (!this.view.isListVisible()) return;
    this.places.set(this.view.name(), {
      scrollTop: this.scroller().scrollTop,
      link: activeElement?.getAttribute('href'),
    });
  }

  protected updateSearchString(text: string): void {
    this.view.searchText.set(text);
    // Rows found by a search aren't in the order that an administrator sorts.
    if (text) this.canManualSort.set(false);
    this.switchToSearchRecommendations();
  }

  protected switchToSearchRecommendations(): void {
    // This runs for each change of the text, but the switch should be reported and added to the
    // browser's history just once.
    if (this.view.isSearching()) return;
    this.analytics.logToGoogleAnalytics('Search Recommendations');
    this.analytics.segmentTrack('Search Recommendations', {});
    this.navigate({ isSearching: 'true' });
  }

  protected report(): void {
    this.analytics.segmentTrack('Doctor List', {});
  }

  protected leaveSearch(): void {
    if (this.view.isSearching()) this.report();
    this.view.searchText.set('');
  }

  protected clearSearch(): void {
    this.view.searchText.set('');
    // An open search stays open with an empty text. A specialty found by a search keeps its text,
    // so clearing it there returns to the start.
    if (!this.view.isSearching()) this.navigate({});
  }

  protected toggleSortDoctors(): void {
    this.canManualSort.update((canSort) => !canSort);
  }

  /** Focuses the clicked button again after its row has moved. */
  protected async keepFocus(move: Promise<void>, { currentTarget }: Event): Promise<void> {
    // `currentTarget` is taken from the event before this wait, because browsers reset it to null
    // once the event has been handled.
    await move;
    // After an `await` there is no injection context, so the injector has to be passed.
    afterNextRender(() => (currentTarget as HTMLElement).focus(), { injector: this.injector });
  }

  protected queryOf({ type, categories }: PlatformMainType): DirectoryQuery {
    // A group with one specialty opens it directly. The type stays in the query, so the view
    // doesn't take it for a search result.
    return categories.length === 1 ? { type, specialty: categories[0] } : { type };
  }

  /** Reports the choice to analytics, and adds it to the search history, but doesn't open the specialty. */
  protected selectDoctorSpecialty(category: string): void {
    this.searchHistory.record({ type: searchType.CATEGORY, categoryName: category });
    this.analytics.segmentTrack('Doctor Specialty List', { doctorSpecialty: category });
    // Makes the view drop an old search text, and keeps the back arrow from leading to the search.
    this.view.chosenIn.set('list');
    // A specialty chosen in the list opens at its top, not where the user last left it.
    this.places.delete(category);
  }

  /** Reports the choice to analytics, and adds it to the search history. The link itself opens the page. */
  protected doctorSelected(doctor: ListedDoctor): void {
    this.analytics.segmentTrack('Doctor Profile', doctorProperties(doctor));
    this.analytics.logToGoogleAnalytics(
      'DoctorSelect',
      analyticsAction`doctorId: ${{ doctorId: doctor._id }}`,
    );
    this.searchHistory.record({ type: searchType.DOCTOR, doctorId: doctor._id });
  }

  private openInitialCategory(category: string): void {
    // A specialty or search in the URL takes precedence over the initial category.
    const isTaken = this.view.selectedCategory() ?? this.view.isSearching();
    // On the overview the user sees all specialties, so a category is preselected only beside a
    // doctor's page.
    if (isTaken || this.view.doctorId() === OVERVIEW) return;
    this.selectDoctorSpecialty(category);
    // Replaces the history entry; otherwise "back" would lead to the same page without its
    // specialty.
    this.navigate({ specialty: category }, true);
  }

  private navigate(queryParams: DirectoryQuery, replaceUrl = false): void {
    // The empty path keeps the current page. The query is replaced rather than merged, so `{}`
    // removes all its parameters.
    void this.router.navigate([], { relativeTo: this.route, queryParams, replaceUrl });
  }

  private logSearch(): void {
    this.analytics.logToGoogleAnalytics('Search');
    this.analytics.segmentTrack('Doctor Search', {});
  }

  /** Returns the element that scrolls the list: on wide screens its own column, otherwise the page. */
  private scroller(): Element {
    return this.isComputer() ? this.scrollArea().nativeElement : document.documentElement;
  }

  private enter(): void {
    const place = this.places.get(this.view.name());
    // Only restores a focus that was lost with the old list. If another element has it by now, it
    // stays there.
    if (this.hadFocus && document.activeElement === document.body) {
      const links = [...this.host.querySelectorAll('a')];
      // Compares addresses, because the saved place holds the link's `href` and not the element.
      const link = links.find((other) => other.getAttribute('href') === place?.link);
      // The scroll area takes the focus if the link is gone. Scrolling is left to the next step,
      // which would otherwise compete with the browser's own jump to the link.
      (link ?? this.scrollArea().nativeElement).focus({ preventScroll: true });
    }
    // All lists share this element, so a list without a saved place must be reset to the top.
    this.scroller().scrollTop = place?.scrollTop ?? 0;
  }

  private loadFurther(): void {
    // Only the start page grows by batches, and a hidden list has no heights to measure.
    if (!this.view.isListVisible() || !this.view.isStart() || !this.store.hasFurtherCategories()) return;
    const { scrollTop, scrollHeight, clientHeight } = this.scroller();
    // The difference is the greatest possible offset: 1300 - 800 = 500. Untracked, because the
    // store reads and changes its batches here, which must not become dependencies of the calling
    // effect.
    untracked(() => this.store.onScrollDown(scrollTop, scrollHeight - clientHeight));
  }

  private centerMainType(): void {
    this.hadMainType ||= !!this.view.mainType();
    // Measuring delays the page's first display, so wait until a group of specialties is selected.
    if (!this.hadMainType) return;
    const strip = this.types()?.nativeElement;
    const active = strip?.querySelector<HTMLElement>('[aria-current]');
    // Hidden elements can't be measured.
    if (!this.view.isListVisible() || !strip || !active) return;
    // Puts the middle of the link at the middle of the strip. A link at 300 with a width of 100 in
    // a strip of 400 gives 300 + 50 - 200 = 150. Near the ends, the browser limits the value to
    // the possible range.
    const left = active.offsetLeft + active.offsetWidth / 2 - strip.clientWidth / 2;
    // Users who prefer reduced motion get a jump instead of an animation.
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    strip.scrollTo({ left, behavior: isCalm ? 'auto' : 'smooth' });
  }
}
