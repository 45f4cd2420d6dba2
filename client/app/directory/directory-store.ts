import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { methodResource, methodResources } from '@app/data/method-resource';
import { PlatformConnection } from '@app/data/platform-connection';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { userAction } from '@app/services/user-action';
import type { DoctorsListCategoryInfo } from '@model/contract/directory';
import {
  COMPACT_DOCTORS_LIST_MOBILE_LIMIT,
  COMPACT_DOCTORS_LIST_TABLET_LIMIT,
  DOCTORS_LIST_SPECIALTIES_BATCH,
  DOCTORS_SPECIALTIES_SCROLL_THRESHOLD,
} from '@model/tables/limits';
import { DoctorCategories, PLATFORM_MAIN_TYPES } from '@model/tables/specialties';
import { DirectoryView } from './directory-view';

/**
 * What the list has loaded: the specialties ten at a time, each with the first of its doctors, and all doctors of
 * a specialty once it is opened. It lives as long as the doctors page.
 */
@Injectable()
export class DirectoryStore {
  private readonly breakpoints = inject(BreakpointService);
  private readonly connection = inject(PlatformConnection);
  private readonly view = inject(DirectoryView);

  private readonly doctorsOf = methodResources('getDoctorsByCategory');
  private readonly openSpecialty = computed(() => {
    const category = this.view.selectedCategory();
    return category ? this.doctorsOf(category) : undefined;
  });
  /** The doctors of the open specialty. */
  readonly currentListDoctors = computed(() => this.openSpecialty()?.value() ?? []);

  private readonly batchOf = methodResources('getDoctorsListCategoryInfo');
  private readonly starts = signal([0]);
  private readonly batches = computed(() => {
    const doctorsToPreview = this.breakpoints.isTablet()
      ? COMPACT_DOCTORS_LIST_TABLET_LIMIT
      : COMPACT_DOCTORS_LIST_MOBILE_LIMIT;
    return this.starts().map((start) =>
      this.batchOf(start, start + DOCTORS_LIST_SPECIALTIES_BATCH, doctorsToPreview),
    );
  });
  private readonly lastBatch = computed(() => this.batches().at(-1)!);
  private readonly mainTypes = methodResource('getPredeterminedDoctorsListCategoryInfo', () => [
    PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories),
  ]);
  /** What a search recommends along with its results. */
  readonly specialtiesMappingsSettings = methodResource('getSpecialtiesMappingsSettings').value;

  readonly doctorsCategoriesPreviewInfo = computed<DoctorsListCategoryInfo>(() =>
    Object.assign({}, this.mainTypes.value(), ...this.batches().map(({ value }) => value())),
  );
  /** How many specialties have been loaded, in the order of `DoctorCategories`. */
  readonly numberOfCategories = computed(
    () => this.batches().filter(({ value }) => value()).length * DOCTORS_LIST_SPECIALTIES_BATCH,
  );
  readonly hasFurtherCategories = computed(() => this.numberOfCategories() < DoctorCategories.length);
  /** The loaded specialties that have doctors: all, or those of the main group on show. */
  readonly doctorsCategories = computed(() => {
    const loaded = this.view.mainType()?.categories ?? DoctorCategories.slice(0, this.numberOfCategories());
    return loaded.filter((category) => this.doctorsCategoriesPreviewInfo()[category]?.doctors.length);
  });

  private readonly shown = computed(
    () => this.openSpecialty() ?? (this.view.mainType() ? this.mainTypes : this.lastBatch()),
  );
  readonly hasFailed = computed(() => this.shown().hasFailed());
  /** There is nothing to show yet. */
  readonly isLoading = computed(() => {
    const hasSpecialties = this.view.isStart() && !!this.numberOfCategories();
    return this.shown().isLoading() && !this.shown().value() && !hasSpecialties;
  });
  /** The open specialty, or the main group on show, has no doctors. */
  readonly isEmpty = computed(() => {
    const shown = this.view.selectedCategory() ? this.currentListDoctors() : this.doctorsCategories();
    return !this.view.isStart() && !this.isLoading() && !this.hasFailed() && !shown.length;
  });

  constructor() {
    // What failed to come, or had no doctors, when it was shown last may be there by now.
    effect(() => {
      const { value, isLoading, reload: ask } = this.shown();
      untracked(() => {
        if (!isLoading() && !Object.keys(value() ?? {}).length) void ask();
      });
    });
  }

  askAgain(): void {
    void this.shown().reload();
  }

  /**
   * Loads further specialties once the patient has scrolled some way, or where the list is too short for that.
   * In pixels: how far the list is scrolled, and how far it can be.
   */
  onScrollDown(offset: number, furthest: number): void {
    const limit = this.batches().length * DOCTORS_SPECIALTIES_SCROLL_THRESHOLD;
    const isWanted = offset > limit || furthest <= limit;
    if (!isWanted || !this.lastBatch().value() || !this.hasFurtherCategories()) return;
    this.starts.update((starts) => [...starts, this.numberOfCategories()]);
  }

  /** An administrator moves a doctor of the open specialty, from this place by one. */
  readonly moveDoctor = userAction(async (direction: 'Up' | 'Down', category: string, index: number) => {
    try {
      await this.connection.call(`moveDoctor${direction}InDoctorList`, category, index);
    } finally {
      // Also after a failure: a lost connection doesn't tell whether the doctor was moved.
      await this.doctorsOf(category).reload();
    }
  }, 'Doctorul nu a putut fi mutat.');
  /** The places of the doctors may be other ones than those on show. */
  readonly isMovingDoctor = computed(
    () => this.moveDoctor.isBusy() || this.shown().isLoading() || this.shown().hasFailed(),
  );
}
