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
import { dynamicResponseTime } from './dynamic-response-time';
import { ListPlaces } from './list-places';
import { PseudoDoctorRow } from './pseudo-doctor-row';
import { SearchHistory } from './search-history';
import { SearchRecommendationsComponent } from './search-recommendations';

/** A text that has rested this long, in milliseconds, is what the patient searches for. */
const TYPING_PAUSE = 1000;
/** No doctor's row is lower, in pixels. */
const LOWEST_ROW = 80;

/**
 * Where a patient chooses whom to ask: a search, the specialties with their doctors, and the ways to ask without
 * knowing whom. It only leads to other addresses; what it shows follows from them.
 */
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

  /** The specialty of the first doctor whose page is opened. */
  readonly initialDoctorCategory = input<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private hadFocus = false;
  private hadMainType = false;
  private readonly places = inject(ListPlaces);
  private readonly scrollArea = viewChild.required<ElementRef<HTMLElement>>('scrollArea');
  private readonly types = viewChild<ElementRef<HTMLElement>>('types');

  protected readonly mainTypes = PLATFORM_MAIN_TYPES;
  protected readonly showTypesMenuFlag = featureFlag('showTypesMenuFlag');
  protected readonly doctorsStatsFlag = featureFlag('doctorsStatsFlag');
  protected readonly byList = BY_LIST;

  protected readonly isAdmin = computed(() => this.accounts.role() === 'admin');
  /** Administrators are changing the order of the doctors. */
  protected readonly canManualSort = signal(false);

  /** The menu's entry for the open specialty's group heads the list already. */
  protected readonly isPlatformMainType = computed(() => this.view.mainType()?.categories.length === 1);

  protected readonly dynamicResponseTime = dynamicResponseTime(this.view.selectedCategory);
  /** Also until it is known whether the first available doctor heads the specialty's list. */
  protected readonly isLoading = computed(
    () =>
      this.store.isLoading() || (!!this.view.selectedCategory() && this.dynamicResponseTime() === undefined),
  );
  /** Those of the open specialty: at first as many as reach down to where the patient left them. */
  protected readonly doctors = growingList(this.store.currentListDoctors, () => {
    const { scrollTop = 0 } = this.places.get(this.view.name()) ?? {};
    return Math.ceil((scrollTop + innerHeight) / LOWEST_ROW);
  });
  /** The ways to ask without choosing a doctor. */
  protected readonly pseudoDoctors = computed(() => {
    if (this.view.isStart()) return [autoDoctor, interpretMedicalTestDoctor];
    const isOffered = !this.store.isEmpty() && !!this.dynamicResponseTime();
    return isOffered && (this.isComputer() || !this.view.searchText()) ? [dynamicDoctor] : [];
  });

  constructor() {
    // Whoever doesn't come back finds each view at its top.
    if (untracked(this.router.currentNavigation)?.trigger !== 'popstate') this.places.clear();
    this.report();
    let isNew = true;
    effect(() => {
      const { trigger, finalUrl } = this.router.lastSuccessfulNavigation() ?? {};
      if (!isNew && trigger === 'popstate' && `${finalUrl}` === '/doctors/overview') this.report();
      isNew = false;
    });
    effect((onCleanup) => {
      const text = this.view.searchText();
      if (!text) return;
      const timer = setTimeout(() => this.logSearch(), TYPING_PAUSE);
      onCleanup(() => clearTimeout(timer));
    });
    navigateWhen(this.initialDoctorCategory, (category) => this.openInitialCategory(category));

    const created = new AbortController();
    inject(DestroyRef).onDestroy(() => created.abort());
    // Plain listeners, for the page and for the list's own scroll area: scrolling redraws nothing.
    const listening = { capture: true, passive: true, signal: created.signal };
    for (const event of ['scroll', 'resize']) addEventListener(event, () => this.loadFurther(), listening);
    // The specialties that have just come may not fill the screen. Before all styles are there, that can't be told.
    const isStyled = signal(false);
    void allStyles().then(() => isStyled.set(true));
    afterRenderEffect(() => {
      if (isStyled() && this.store.numberOfCategories()) this.loadFurther();
    });
    afterRenderEffect(() => this.centerMainType());
    afterRenderEffect(() => {
      this.view.name();
      // A place far down is there only once the list has loaded.
      this.isLoading();
      if (this.view.isListVisible()) this.enter();
    });
  }

  /** Notes the patient's place, before another view takes this one's. */
  leave(): void {
    const { activeElement, body } = document;
    // Also on the page of a doctor that covers the list, to which a link from elsewhere may have led.
    this.hadFocus = activeElement !== body;
    if (!this.view.isListVisible()) return;
    this.places.set(this.view.name(), {
      scrollTop: this.scroller().scrollTop,
      link: activeElement?.getAttribute('href'),
    });
  }

  protected updateSearchString(text: string): void {
    this.view.searchText.set(text);
    if (text) this.canManualSort.set(false);
    this.switchToSearchRecommendations();
  }

  protected switchToSearchRecommendations(): void {
    if (this.view.isSearching()) return;
    this.analytics.logToGoogleAnalytics('Search Recommendations');
    this.analytics.segmentTrack('Search Recommendations', {});
    this.navigate({ isSearching: 'true' });
  }

  /** The list's start was asked for. */
  protected report(): void {
    this.analytics.segmentTrack('Doctor List', {});
  }

  protected leaveSearch(): void {
    if (this.view.isSearching()) this.report();
    this.view.searchText.set('');
  }

  /** An open specialty closes with it. */
  protected clearSearch(): void {
    this.view.searchText.set('');
    if (!this.view.isSearching()) this.navigate({});
  }

  protected toggleSortDoctors(): void {
    this.canManualSort.update((canSort) => !canSort);
  }

  /** The pressed button goes where its doctor goes, and loses the focus on the way. */
  protected async keepFocus(move: Promise<void>, { currentTarget }: Event): Promise<void> {
    await move;
    afterNextRender(() => (currentTarget as HTMLElement).focus(), { injector: this.injector });
  }

  /** A group of one specialty opens it at once. */
  protected queryOf({ type, categories }: PlatformMainType): DirectoryQuery {
    return categories.length === 1 ? { type, specialty: categories[0] } : { type };
  }

  /** Notes the choice; the link opens the specialty, at its top. */
  protected selectDoctorSpecialty(category: string): void {
    this.searchHistory.record({ type: searchType.CATEGORY, categoryName: category });
    this.analytics.segmentTrack('Doctor Specialty List', { doctorSpecialty: category });
    this.view.chosenIn.set('list');
    this.places.delete(category);
  }

  /** Notes the choice; the link opens the doctor's page. */
  protected doctorSelected(doctor: ListedDoctor): void {
    this.analytics.segmentTrack('Doctor Profile', doctorProperties(doctor));
    this.analytics.logToGoogleAnalytics(
      'DoctorSelect',
      analyticsAction`doctorId: ${{ doctorId: doctor._id }}`,
    );
    this.searchHistory.record({ type: searchType.DOCTOR, doctorId: doctor._id });
  }

  /** Whoever comes straight to a doctor finds the doctor's colleagues in the list. */
  private openInitialCategory(category: string): void {
    const isTaken = this.view.selectedCategory() ?? this.view.isSearching();
    if (isTaken || this.view.doctorId() === OVERVIEW) return;
    this.selectDoctorSpecialty(category);
    this.navigate({ specialty: category }, true);
  }

  /** Changes what the list shows; an open doctor stays. */
  private navigate(queryParams: DirectoryQuery, replaceUrl = false): void {
    void this.router.navigate([], { relativeTo: this.route, queryParams, replaceUrl });
  }

  private logSearch(): void {
    this.analytics.logToGoogleAnalytics('Search');
    this.analytics.segmentTrack('Doctor Search', {});
  }

  /** What scrolls the list: a column of its own beside the doctor's page, or else the page. */
  private scroller(): Element {
    return this.isComputer() ? this.scrollArea().nativeElement : document.documentElement;
  }

  /** Takes the patient to where they left this view. A focus that went away with the last one comes along. */
  private enter(): void {
    const place = this.places.get(this.view.name());
    if (this.hadFocus && document.activeElement === document.body) {
      const links = [...this.host.querySelectorAll('a')];
      const link = links.find((other) => other.getAttribute('href') === place?.link);
      (link ?? this.scrollArea().nativeElement).focus({ preventScroll: true });
    }
    this.scroller().scrollTop = place?.scrollTop ?? 0;
  }

  private loadFurther(): void {
    if (!this.view.isListVisible() || !this.view.isStart() || !this.store.hasFurtherCategories()) return;
    const { scrollTop, scrollHeight, clientHeight } = this.scroller();
    untracked(() => this.store.onScrollDown(scrollTop, scrollHeight - clientHeight));
  }

  private centerMainType(): void {
    this.hadMainType ||= !!this.view.mainType();
    // The strip begins at the first entry; to measure it now would hold up the first doctors.
    if (!this.hadMainType) return;
    const strip = this.types()?.nativeElement;
    const active = strip?.querySelector<HTMLElement>('[aria-current]');
    // Nothing has a place while a doctor's page hides the list.
    if (!this.view.isListVisible() || !strip || !active) return;
    const left = active.offsetLeft + active.offsetWidth / 2 - strip.clientWidth / 2;
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    strip.scrollTo({ left, behavior: isCalm ? 'auto' : 'smooth' });
  }
}
