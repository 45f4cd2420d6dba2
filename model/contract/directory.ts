import type { DoctorProfile } from '../records/doctor-profile';
import type { SettingsRecord, SpecialtiesMappings } from '../records/settings-record';
import type { SearchHistoryEntry } from '../records/user';

interface Doctor<Fields extends keyof DoctorProfile> {
  _id: string;
  doctorProfile: Pick<DoctorProfile, Fields>;
}

export type PreviewedDoctor = Doctor<'profilePicture' | 'status'>;

type Described = 'prefix' | 'firstName' | 'lastName' | 'category' | 'summary' | 'location' | 'profilePicture';

export type SearchedDoctor = Doctor<Described | 'hidden' | 'verified'>;

/** A doctor in the list of a specialty. `currentWorkPlace` contains only the name of the first workplace. */
export type ListedDoctor = Doctor<Described | 'status' | 'freeAnswer' | 'currentWorkPlace' | 'badges'>;

/** The keys are specialties. `doctors` contains only the first few doctors. */
export type DoctorsListCategoryInfo = Partial<
  Record<string, { doctors: PreviewedDoctor[]; numberOfDoctors: number }>
>;

export type SearchPick = Pick<SearchHistoryEntry, 'type' | 'categoryName' | 'doctorId'>;

export interface DirectoryMethods {
  getPredeterminedDoctorsListCategoryInfo(categories: string[]): DoctorsListCategoryInfo;
  /** Returns the specialties at positions `start` to `end` of `DoctorCategories`, excluding `end`. */
  getDoctorsListCategoryInfo(start: number, end: number, doctorsToPreview: number): DoctorsListCategoryInfo;
  getDoctorsByCategory(category: string): ListedDoctor[];
  getDoctorsList(): SearchedDoctor[];
  getSpecialtiesMappingsSettings(): SpecialtiesMappings | undefined;
  /** Adds a chosen search result to the user's search history, and returns the whole history, newest first. */
  saveSearchHistory(pick: SearchPick): SearchHistoryEntry[];
  /** Swaps the doctor at position `index` with the previous doctor. */
  moveDoctorUpInDoctorList(category: string, index: number): void;
  moveDoctorDownInDoctorList(category: string, index: number): void;
}

export interface DirectoryPublications {
  settingsByName(name: SettingsRecord['name']): void;
}
