import { computed, inject, Injectable, signal } from '@angular/core';
import type { ParamMap } from '@angular/router';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import { PLATFORM_MAIN_TYPES } from '@model/tables/specialties';

/** The list's part of the address. */
export interface DirectoryQuery {
  /** Opens the search with this text. */
  search?: string;
  /** A main group of specialties, by its name. */
  type?: string;
  /** The open specialty. */
  specialty?: string;
  /** Opens the search, whatever the value. */
  isSearching?: string;
}

export const directoryQuery = (address: ParamMap): DirectoryQuery =>
  Object.fromEntries(
    ['search', 'type', 'specialty', 'isSearching']
      .map((key) => [key, address.get(key)])
      .filter(([, value]) => value),
  );

const isEmpty = (query: DirectoryQuery): boolean => !Object.keys(query).length;

/** Stands in the address in place of a doctor's id while no doctor is chosen. */
export const OVERVIEW = 'overview';

/** Marks the navigations of the list itself: they may lead to its start, where others leave the list as it is. */
export const BY_LIST = 'by the list';

/** What the doctors page shows, as its address tells it. */
@Injectable()
export class DirectoryView {
  private readonly dynamicDoctor = inject(DynamicDoctorService);
  private readonly isComputer = inject(BreakpointService).isComputer;

  /** Whose page is open, or `OVERVIEW`. */
  readonly doctorId = signal<string | undefined>(undefined);
  /** Only wide screens have room for the list beside a doctor's page. */
  readonly isListVisible = computed(() => this.isComputer() || this.doctorId() === OVERVIEW);
  /** What the list shows. */
  readonly query = signal<DirectoryQuery>({});
  readonly searchText = signal('');
  /** Where a specialty was chosen last, if not by the address: the way back leads there. */
  readonly chosenIn = signal<'list' | 'search' | undefined>(undefined);

  readonly isSearching = computed(() => {
    const { search, type, specialty, isSearching } = this.query();
    return !!isSearching || (!!search && !type && !specialty);
  });
  /** The open specialty. */
  readonly selectedCategory = computed(() => this.query().specialty);
  /** The main group on show, or the one that the open specialty belongs to. */
  readonly mainType = computed(() => {
    const { type, specialty } = this.query();
    const named = PLATFORM_MAIN_TYPES.find((mainType) => mainType.type === type);
    if (!specialty) return named;
    return (named ? [named] : PLATFORM_MAIN_TYPES).find(({ categories }) => categories.includes(specialty));
  });
  /** The list as it begins, with all specialties but those of the main groups. */
  readonly isStart = computed(() => !this.isSearching() && !this.selectedCategory() && !this.mainType());

  /** Where the way back from the open specialty leads. */
  readonly previousQuery = computed<DirectoryQuery>(() => {
    const mainType = this.mainType();
    if (mainType) return { type: mainType.type };
    return this.chosenIn() === 'search' ? { isSearching: 'true' } : {};
  });

  /** Tells the views of the list apart. */
  readonly name = computed(() =>
    this.isSearching() ? 'search' : (this.selectedCategory() ?? this.mainType()?.type ?? 'start'),
  );

  /**
   * Shows what the address asks for. When it asks for nothing because a doctor's page opens or closes, the list
   * stays: whoever comes back from a doctor finds it as they left it, unless the list's start was asked for.
   */
  follow(doctorId: string, query: DirectoryQuery, isStartAskedFor = false): void {
    const isDoctorChange = doctorId !== this.doctorId();
    this.doctorId.set(doctorId);
    if (isDoctorChange && !isStartAskedFor && isEmpty(query) && !isEmpty(this.query())) return;

    const { search } = query;
    const isNewSearch = search !== this.query().search;
    this.query.set(query);
    const isFound = !!query.specialty && !query.type && this.chosenIn() === 'search';
    if (search && isNewSearch) this.searchText.set(search);
    // Only a specialty that was found by a text keeps it.
    else if (!this.isSearching() && !isFound) this.searchText.set('');
    const category = this.selectedCategory();
    if (category) this.dynamicDoctor.setSpecialty(category);
  }
}
