import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/data/platform-connection';
import type { DoctorsListCategoryInfo, ListedDoctor } from '@model/contract/directory';
import type { SpecialtiesMappings } from '@model/records/settings-record';
import {
  COMPACT_DOCTORS_LIST_MOBILE_LIMIT,
  COMPACT_DOCTORS_LIST_TABLET_LIMIT,
  DOCTORS_LIST_SPECIALTIES_BATCH,
  DOCTORS_SPECIALTIES_SCROLL_THRESHOLD,
} from '@model/tables/limits';
import { DoctorCategories, PLATFORM_MAIN_TYPES } from '@model/tables/specialties';
import { DirectoryView } from './directory-view';

type LoadState = 'pending' | 'done' | 'failed';

/** The loads have names: that of an open specialty's doctors is the specialty's, the others are these. */
const SPECIALTIES = 'specialties';
const MAIN_TYPES = 'main types';
const MAPPINGS = 'mappings';

/** Scrolling asks no more for this long after a failure, in milliseconds. */
const PAUSE_AFTER_FAILURE = 3000;

/**
 * What the list has loaded: the specialties ten at a time, each with the first of its doctors, and all doctors of
 * a specialty once it is opened. It lives as long as the doctors page.
 */
@Injectable()
export class DirectoryStore {
  private readonly breakpoints = inject(BreakpointService);
  private readonly connection = inject(PlatformConnection);
  private readonly destroyRef = inject(DestroyRef);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly view = inject(DirectoryView);

  /** When scrolling may ask for specialties again, after a failure. */
  private pauseEnd = 0;
  private readonly loads = signal<Partial<Record<string, LoadState>>>({});
  private readonly previews = signal<DoctorsListCategoryInfo>({});
  private readonly doctors = signal<Partial<Record<string, ListedDoctor[]>>>({});

  readonly doctorsCategoriesPreviewInfo = this.previews.asReadonly();
  /** How many specialties have been loaded, in the order of `DoctorCategories`. */
  readonly numberOfCategories = signal(0);
  readonly hasFurtherCategories = computed(() => this.numberOfCategories() < DoctorCategories.length);
  /** The loaded specialties that have doctors: all, or those of the main group on show. */
  readonly doctorsCategories = computed(() => {
    const loaded = this.view.mainType()?.categories ?? DoctorCategories.slice(0, this.numberOfCategories());
    return loaded.filter((category) => this.previews()[category]?.doctors.length);
  });
  /** The doctors of the open specialty. */
  readonly currentListDoctors = computed(() => this.doctors()[this.view.selectedCategory() ?? ''] ?? []);
  /** What a search recommends along with its results. */
  readonly specialtiesMappingsSettings = signal<SpecialtiesMappings | undefined>(undefined);
  private readonly isMoveUnderWay = signal(false);

  private readonly shownLoad = computed(
    () => this.view.selectedCategory() ?? (this.view.mainType() ? MAIN_TYPES : SPECIALTIES),
  );
  readonly hasFailed = computed(() => this.loads()[this.shownLoad()] === 'failed');
  /** An administrator has moved a doctor, and the new order isn't here yet. */
  readonly isMovingDoctor = computed(
    () => this.isMoveUnderWay() || this.loads()[this.shownLoad()] !== 'done',
  );
  /** There is nothing to show yet. */
  readonly isLoading = computed(() => {
    if (this.hasFailed() || this.currentListDoctors().length) return false;
    return this.view.isStart() ? !this.numberOfCategories() : this.loads()[this.shownLoad()] !== 'done';
  });
  /** The open specialty, or the main group on show, has no doctors. */
  readonly isEmpty = computed(() => {
    const shown = this.view.selectedCategory() ? this.currentListDoctors() : this.doctorsCategories();
    return !this.view.isStart() && !this.isLoading() && !this.hasFailed() && !shown.length;
  });

  /** Loads what the list shows, and what it may show next, as far as that isn't here. */
  loadMissing(): void {
    const category = this.view.selectedCategory();
    if (category && (!this.doctors()[category]?.length || this.loads()[category] === 'failed')) {
      void this.loadDoctors(category);
    }
    if (!this.numberOfCategories() || this.loads()[SPECIALTIES] === 'failed') this.loadSpecialties();
    if (this.loads()[MAIN_TYPES] !== 'done') void this.load(MAIN_TYPES, () => this.loadMainTypes());
    if (this.loads()[MAPPINGS] !== 'done') void this.load(MAPPINGS, () => this.loadMappings());
  }

  /**
   * Loads further specialties once the patient has scrolled some way, or where the list is too short for that.
   * In pixels: how far the list is scrolled, and how far it can be.
   */
  onScrollDown(offset: number, furthest: number): void {
    if (this.loads()[SPECIALTIES] === 'failed' && Date.now() < this.pauseEnd) return;
    const batches = this.numberOfCategories() / DOCTORS_LIST_SPECIALTIES_BATCH;
    const limit = batches * DOCTORS_SPECIALTIES_SCROLL_THRESHOLD;
    if (this.hasFurtherCategories() && (offset > limit || furthest <= limit)) this.loadSpecialties();
  }

  moveDoctorUp(category: string, index: number): Promise<void> {
    return this.move(category, () => this.connection.call('moveDoctorUpInDoctorList', category, index));
  }

  moveDoctorDown(category: string, index: number): Promise<void> {
    return this.move(category, () => this.connection.call('moveDoctorDownInDoctorList', category, index));
  }

  private async move(category: string, change: () => Promise<void>): Promise<void> {
    this.isMoveUnderWay.set(true);
    try {
      await change();
    } catch {
      this.toasts.error(this.translate.instant('Ordinea nu a putut fi schimbată. Încearcă din nou.'));
    }
    this.isMoveUnderWay.set(false);
    // Also after a failure: a lost connection doesn't tell whether the doctor was moved.
    await this.loadDoctors(category);
  }

  private loadSpecialties(): void {
    const start = this.numberOfCategories();
    const end = start + DOCTORS_LIST_SPECIALTIES_BATCH;
    const doctorsToPreview = this.breakpoints.isTablet()
      ? COMPACT_DOCTORS_LIST_TABLET_LIMIT
      : COMPACT_DOCTORS_LIST_MOBILE_LIMIT;
    void this.load(SPECIALTIES, async () => {
      this.keep(await this.connection.call('getDoctorsListCategoryInfo', start, end, doctorsToPreview));
      this.numberOfCategories.set(end);
    });
  }

  private async loadMainTypes(): Promise<void> {
    const categories = PLATFORM_MAIN_TYPES.flatMap((mainType) => mainType.categories);
    this.keep(await this.connection.call('getPredeterminedDoctorsListCategoryInfo', categories));
  }

  private async loadMappings(): Promise<void> {
    this.specialtiesMappingsSettings.set(await this.connection.call('getSpecialtiesMappingsSettings'));
  }

  private loadDoctors(category: string): Promise<void> {
    return this.load(category, async () => {
      const doctors = await this.connection.call('getDoctorsByCategory', category);
      this.doctors.update((known) => ({ ...known, [category]: doctors }));
    });
  }

  private keep(previews: DoctorsListCategoryInfo): void {
    this.previews.update((known) => ({ ...known, ...previews }));
  }

  /** Once at a time. What failed may be tried again; the user is told if it is what the list shows. */
  private async load(name: string, answer: () => Promise<void>): Promise<void> {
    if (this.loads()[name] === 'pending') return;
    const enter = (state: LoadState) => this.loads.update((loads) => ({ ...loads, [name]: state }));
    enter('pending');
    try {
      await answer();
      enter('done');
    } catch {
      enter('failed');
      this.pauseEnd = Date.now() + PAUSE_AFTER_FAILURE;
      if (this.destroyRef.destroyed || name !== this.shownLoad()) return;
      this.toasts.error(this.translate.instant('Doctorii nu au putut fi încărcați. Încearcă din nou.'));
    }
  }
}
