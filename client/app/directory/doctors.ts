/*
 * Ties the doctors directory to the router: the list, the pages of single doctors and the three
 * pseudo-doctor pages share one `DirectoryView`. After a successful navigation, `follow` hands the
 * route's `doctorId` and query to that view, and the computed signals here read the view instead
 * of the route. A query that the view holds on to travels the other way, through `queryToWrite`
 * into the URL. The three providers belong to this component, so their state starts afresh
 * whenever the directory is created.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { AwaitedDoctor } from '@app/doctor-profile/awaited-doctor';
import { DoctorProfileComponent } from '@app/doctor-profile/doctor-profile';
import { DoctorProfilePlaceholderComponent } from '@app/doctor-profile/doctor-profile-placeholder';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { FlowOutlets } from '@app/services/flow-outlets';
import { HelpersService } from '@app/services/helpers.service';
import { navigateWhen } from '@app/services/navigate-when';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { DirectoryStore } from './directory-store';
import { SearchedDoctors } from './searched-doctors';
import { BY_LIST, DirectoryQuery, directoryQuery, DirectoryView, OVERVIEW } from './directory-view';
import { DoctorsListComponent } from './doctors-list';
import { DoctorAutoComponent } from './panes/doctor-auto';
import { DynamicDoctorComponent } from './panes/dynamic-doctor';
import { InterpretMedicalTestComponent } from './panes/interpret-medical-test';

const pseudoDoctorIds = [autoDoctor, dynamicDoctor, interpretMedicalTestDoctor].map(({ _id }) => _id);

@Component({
  selector: 'doctors',
  templateUrl: './doctors.html',
  styleUrl: './doctors.css',
  imports: [
    TranslatePipe,
    AwaitedDoctor,
    DoctorsListComponent,
    DoctorProfilePlaceholderComponent,
    DoctorProfileComponent,
    DoctorAutoComponent,
    DynamicDoctorComponent,
    InterpretMedicalTestComponent,
  ],
  providers: [DirectoryView, DirectoryStore, SearchedDoctors],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorsComponent {
  protected readonly breakpoints = inject(BreakpointService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  protected readonly view = inject(DirectoryView);
  private readonly list = viewChild.required(DoctorsListComponent);

  /**
   * An id that isn't in this list counts as a real doctor, even if no such doctor exists. The
   * `undefined` entry covers a view that has no id yet.
   */
  protected readonly isDoctorOpen = computed(
    () => ![undefined, OVERVIEW, ...pseudoDoctorIds].includes(this.view.doctorId()),
  );
  protected readonly isPseudoDoctorOpen = computed(() =>
    pseudoDoctorIds.includes(this.view.doctorId() ?? ''),
  );
  /**
   * Set once and never reset, so closing a doctor and opening another doesn't hide the texts
   * again.
   */
  protected readonly hasDetailTexts = signal(false);
  protected readonly initialDoctorCategory = signal<string | undefined>(undefined);
  private readonly queryToWrite = signal<DirectoryQuery | undefined>(undefined);

  constructor() {
    const helpers = inject(HelpersService);
    effect(() => {
      // Set the title again when a doctor's page closes, because that page has its own title.
      this.isDoctorOpen();
      helpers.setMetaTags(
        'Întreabă un doctor | Kelvora',
        'Vizualizează profilele doctorilor de pe platforma Kelvora',
      );
    });
    const translate = inject(TranslateService);
    effect(() => {
      if (this.isDoctorOpen() || this.isPseudoDoctorOpen())
        void translate.loadAll().then(() => this.hasDetailTexts.set(true));
    });
    void inject(FlowOutlets).close('modal');

    // The browser mustn't restore scroll positions, because `DoctorsListComponent` does.
    history.scrollRestoration = 'manual';
    // The setting belongs to the whole browser tab, so without this reset it would outlive the
    // directory.
    inject(DestroyRef).onDestroy(() => (history.scrollRestoration = 'auto'));

    effect(() => {
      const { trigger, extras } = this.router.lastSuccessfulNavigation() ?? {};
      // `untracked` leaves the navigation as the effect's only dependency. Otherwise the view
      // signals that `follow` reads and changes could run it again.
      untracked(() => this.follow(trigger === 'popstate' || extras?.info === BY_LIST));
    });
    // `merge` keeps query parameters that aren't part of the directory's query, and `replaceUrl`
    // avoids an additional step for "back".
    navigateWhen(this.queryToWrite, (queryParams) =>
      this.router.navigate([], {
        relativeTo: this.route,
        queryParams,
        queryParamsHandling: 'merge',
        replaceUrl: true,
      }),
    );
    afterRenderEffect(() => {
      if (this.view.doctorId() !== OVERVIEW) scrollTo(0, 0);
    });
  }

  protected onDoctorCategoryEvent(category: string | undefined): void {
    // The first defined category wins: after "Cardiologie", a later "Urologie" changes nothing.
    this.initialDoctorCategory.update((first) => first ?? category);
  }

  private follow(isListAskedFor: boolean): void {
    // Must come before `view.follow`, while the view still holds the id that is being left.
    if (this.view.doctorId()) this.list().leave();
    const { params, queryParamMap } = this.route.snapshot;
    const query = directoryQuery(queryParamMap);
    const isAtOverview = params['doctorId'] === OVERVIEW;
    this.view.follow(params['doctorId'], query, isListAskedFor && isAtOverview);
    // Compares by identity: if the view took over `query` itself, there is nothing to write.
    this.queryToWrite.set(isAtOverview && this.view.query() !== query ? this.view.query() : undefined);
  }
}
