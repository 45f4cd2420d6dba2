/*
 * Loads the doctors directory and derives what the list shows from the view's query. Each
 * specialty has its own resource, the groups share one, and the start page grows by batches as the
 * user scrolls. `shown` picks the resource behind the current page; the loading, failure and empty
 * states, the retry and the effect that requests missing data all work on that one. Values of the
 * other resources stay available, so returning to a page can show them at once.
 */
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

@Injectable()
export class DirectoryStore {
  private readonly connection = inject(PlatformConnection);
  private readonly view = inject(DirectoryView);

  private readonly doctorsOf = methodResources('getDoctorsByCategory');
  private readonly openSpecialty = computed(() => {
    const category = this.view.selectedCategory();
    return category ? this.doctorsOf(category) : undefined;
  });
  readonly currentListDoctors = computed(() => this.openSpecialty()?.value() ?? []);

  /** Doesn't change with the window, because turning a phone would load all specialties again. */
  private readonly doctorsToPreview = inject(BreakpointService).isTablet()
    ? COMPACT_DOCTORS_LIST_TABLET_LIMIT
    : COMPACT_DOCTORS_LIST_MOBILE_LIMIT;
  private readonly batchOf = methodResources('getDoctorsListCategoryInfo');
  /**
   * The first index of each requested batch. A batch is added only after the last one has loaded,
   * so the ranges have no gaps: with batches of 10, they start at 0, 10, 20.
   */
  private readonly starts = signal([0]);
  private readonly batches = computed(() =>
    this.starts().map((start) =>
      this.batchOf(start, start + DOCTORS_LIST_SPECIALTIES_BATCH, this.doctorsToPreview),
    ),
  );
  private readonly lastBatch = computed(() => this.batches().at(-1)!);
  private readonly mainTypes = methodResource('getPredeterminedDoctorsListCategoryInfo', () => [
    PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories),
  ]);
  readonly specialtiesMappingsSettings = methodResource('getSpecialtiesMappingsSettings').value;

  /**
   * For a specialty in several answers, the later source wins. Answers that haven't arrived are
   * undefined, which `Object.assign` skips.
   */
  readonly doctorsCategoriesPreviewInfo = computed<DoctorsListCategoryInfo>(() =>
    Object.assign({}, this.mainTypes.value(), ...this.batches().map(({ value }) => value())),
  );
  /** The number of loaded specialties, rounded up to full batches. */
  readonly numberOfCategories = computed(
    () => this.batches().filter(({ value }) => value()).length * DOCTORS_LIST_SPECIALTIES_BATCH,
  );
  readonly hasFurtherCategories = computed(() => this.numberOfCategories() < DoctorCategories.length);
  /**
   * The order comes from the tables, not from the server. Specialties without doctors are left
   * out.
   */
  readonly doctorsCategories = computed(() => {
    const loaded = this.view.mainType()?.categories ?? DoctorCategories.slice(0, this.numberOfCategories());
    return loaded.filter((category) => this.doctorsCategoriesPreviewInfo()[category]?.doctors.length);
  });

  private readonly shown = computed(
    () => this.openSpecialty() ?? (this.view.mainType() ? this.mainTypes : this.lastBatch()),
  );
  readonly hasFailed = computed(() => this.shown().hasFailed());
  /**
   * Stays false during a reload that still has an old value, and while a further batch loads below
   * specialties that are already listed.
   */
  readonly isLoading = computed(() => {
    const hasSpecialties = this.view.isStart() && !!this.numberOfCategories();
    return this.shown().isLoading() && !this.shown().value() && !hasSpecialties;
  });
  readonly isEmpty = computed(() => {
    const shown = this.view.selectedCategory() ? this.currentListDoctors() : this.doctorsCategories();
    return !this.view.isStart() && !this.isLoading() && !this.hasFailed() && !shown.length;
  });

  constructor() {
    effect(() => {
      const { value, isLoading, reload: ask } = this.shown();
      // Tracks only which resource is shown. If the value were tracked too, an empty answer would
      // trigger the next request in an endless loop. An empty or failed resource is therefore
      // asked again when the user returns to it.
      untracked(() => {
        if (!isLoading() && !Object.keys(value() ?? {}).length) void ask();
      });
    });
  }

  askAgain(): void {
    void this.shown().reload();
  }

  /** Loads more specialties if needed. Offsets are in pixels. */
  onScrollDown(offset: number, maxOffset: number): void {
    const limit = this.batches().length * DOCTORS_SPECIALTIES_SCROLL_THRESHOLD;
    // The second condition covers a list too short to scroll past the limit, which could otherwise
    // never grow.
    const isWanted = offset > limit || maxOffset <= limit;
    // While the last batch is loading or has failed, it has no value, so no batch is requested
    // twice or skipped.
    if (!isWanted || !this.lastBatch().value() || !this.hasFurtherCategories()) return;
    this.starts.update((starts) => [...starts, this.numberOfCategories()]);
  }

  readonly moveDoctor = userAction(async (direction: 'Up' | 'Down', category: string, index: number) => {
    try {
      await this.connection.call(`moveDoctor${direction}InDoctorList`, category, index);
    } finally {
      // Reload even after an error: the doctor may have been moved before the connection broke.
      await this.doctorsOf(category).reload();
    }
  }, 'Doctorul nu a putut fi mutat.');
  /**
   * An index is only valid for the order on the server, so moving stays locked until that order
   * has loaded.
   */
  readonly isMovingDoctor = computed(
    () => this.moveDoctor.isBusy() || this.shown().isLoading() || this.shown().hasFailed(),
  );
}
