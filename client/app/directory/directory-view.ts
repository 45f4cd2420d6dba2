import { computed, inject, Injectable, signal } from '@angular/core';
import type { ParamMap } from '@angular/router';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import { PLATFORM_MAIN_TYPES } from '@model/tables/specialties';

export interface DirectoryQuery {
  search?: string;
  type?: string;
  specialty?: string;
  /** Any value opens the search. */
  isSearching?: string;
}

export const directoryQuery = (address: ParamMap): DirectoryQuery =>
  Object.fromEntries(
    ['search', 'type', 'specialty', 'isSearching']
      .map((key) => [key, address.get(key)])
      .filter(([, value]) => value),
  );

const isEmpty = (query: DirectoryQuery): boolean => !Object.keys(query).length;

/** Stands for the `doctorId` in the URL while no doctor is open. */
export const OVERVIEW = 'overview';

/**
 * Marks the links of the list itself: without a query, they open its start. Other links from a doctor's page to the
 * list keep the last query.
 */
export const BY_LIST = 'by the list';

@Injectable()
export class DirectoryView {
  private readonly dynamicDoctor = inject(DynamicDoctorService);
  private readonly isComputer = inject(BreakpointService).isComputer;

  readonly doctorId = signal<string | undefined>(undefined);
  /** Narrow screens have no room for the list beside a doctor's page. */
  readonly isListVisible = computed(() => this.isComputer() || this.doctorId() === OVERVIEW);
  readonly query = signal<DirectoryQuery>({});
  readonly searchText = signal('');
  readonly chosenIn = signal<'list' | 'search' | undefined>(undefined);

  readonly isSearching = computed(() => {
    const { search, type, specialty, isSearching } = this.query();
    return !!isSearching || (!!search && !type && !specialty);
  });
  readonly selectedCategory = computed(() => this.query().specialty);
  /** The selected group of specialties, or the group of the selected specialty. */
  readonly mainType = computed(() => {
    const { type, specialty } = this.query();
    const named = PLATFORM_MAIN_TYPES.find((mainType) => mainType.type === type);
    if (!specialty) return named;
    return (named ? [named] : PLATFORM_MAIN_TYPES).find(({ categories }) => categories.includes(specialty));
  });
  readonly isStart = computed(() => !this.isSearching() && !this.selectedCategory() && !this.mainType());

  readonly previousQuery = computed<DirectoryQuery>(() => {
    const mainType = this.mainType();
    if (mainType) return { type: mainType.type };
    return this.chosenIn() === 'search' ? { isSearching: 'true' } : {};
  });

  /** The key under which the list's scroll position is saved. */
  readonly name = computed(() =>
    this.isSearching() ? 'search' : (this.selectedCategory() ?? this.mainType()?.type ?? 'start'),
  );

  follow(doctorId: string, query: DirectoryQuery, isStartAskedFor = false): void {
    const isDoctorChange = doctorId !== this.doctorId();
    this.doctorId.set(doctorId);
    if (isDoctorChange && !isStartAskedFor && isEmpty(query) && !isEmpty(this.query())) return;

    const { search } = query;
    const isNewSearch = search !== this.query().search;
    this.query.set(query);
    const isFound = !!query.specialty && !query.type && this.chosenIn() === 'search';
    if (search && isNewSearch) this.searchText.set(search);
    else if (!this.isSearching() && !isFound) this.searchText.set('');
    const category = this.selectedCategory();
    if (category) this.dynamicDoctor.setSpecialty(category);
  }
}
