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
import { DoctorProfileComponent } from '@app/doctor-profile/doctor-profile';
import { DoctorProfilePlaceholderComponent } from '@app/doctor-profile/doctor-profile-placeholder';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/services/breakpoint.service';
import { FlowOutlets } from '@app/services/flow-outlets';
import { HelpersService } from '@app/services/helpers.service';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { DirectoryStore } from './directory-store';
import { directoryQuery, DirectoryView, OVERVIEW } from './directory-view';
import { DoctorsListComponent } from './doctors-list';

const pseudoDoctorIds = [autoDoctor, dynamicDoctor, interpretMedicalTestDoctor].map(({ _id }) => _id);

/**
 * The start page: the directory's list and, beside it or on narrow screens in its place, the page of the doctor
 * or pseudo-doctor whom the address names.
 */
@Component({
  selector: 'doctors',
  templateUrl: './doctors.html',
  styleUrl: './doctors.css',
  imports: [TranslatePipe, DoctorsListComponent, DoctorProfilePlaceholderComponent, DoctorProfileComponent],
  providers: [DirectoryView, DirectoryStore],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorsComponent {
  private readonly breakpoints = inject(BreakpointService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly store = inject(DirectoryStore);
  private readonly view = inject(DirectoryView);
  private readonly list = viewChild.required(DoctorsListComponent);

  protected readonly doctorId = this.view.doctorId;
  protected readonly isComputer = this.breakpoints.isComputer;
  protected readonly screen = computed(() => {
    if (this.breakpoints.isMobile()) return 'mobile';
    return this.breakpoints.isTablet() ? 'tablet' : 'computer';
  });
  protected readonly isDoctorOpen = computed(
    () => ![undefined, OVERVIEW, ...pseudoDoctorIds].includes(this.doctorId()),
  );
  /** The next thing to open is a doctor's page. */
  protected readonly isSpecialtyOpen = computed(() => !!this.view.selectedCategory());
  protected readonly isListVisible = computed(() => this.isComputer() || this.doctorId() === OVERVIEW);
  /** The specialty of the first doctor whose page is opened: the list shows it. */
  protected readonly initialDoctorCategory = signal<string | undefined>(undefined);

  constructor() {
    inject(HelpersService).setMetaTags(
      'Întreabă un doctor | Kelvora',
      'Vizualizează profilele doctorilor de pe platforma Kelvora',
    );
    void inject(FlowOutlets).close('modal');

    // The browser can't know the places of views that take turns in one window.
    history.scrollRestoration = 'manual';
    inject(DestroyRef).onDestroy(() => (history.scrollRestoration = 'auto'));

    effect(() => {
      const navigation = this.router.lastSuccessfulNavigation();
      untracked(() => this.follow(navigation?.trigger === 'popstate'));
    });
    afterRenderEffect(() => {
      this.view.name();
      if (this.isListVisible()) this.list().enter();
    });
    afterRenderEffect(() => {
      if (this.doctorId() !== OVERVIEW) scrollTo(0, 0);
    });
  }

  protected onDoctorCategoryEvent(category: string | undefined): void {
    this.initialDoctorCategory.update((first) => first ?? category);
  }

  /** Takes over what the address says, before the new view is drawn. */
  private follow(isBackOrForward: boolean): void {
    if (this.isListVisible()) this.list().leave();
    const { params, queryParamMap } = this.route.snapshot;
    const query = directoryQuery(queryParamMap);
    this.view.follow(params['doctorId'], query, isBackOrForward);
    this.store.loadMissing();
    // Whoever left a doctor's page is back at a list that the address doesn't tell of.
    if (this.doctorId() === OVERVIEW && this.view.query() !== query) {
      void this.router.navigate([], {
        relativeTo: this.route,
        queryParams: this.view.query(),
        queryParamsHandling: 'merge',
        replaceUrl: true,
      });
    }
  }
}
