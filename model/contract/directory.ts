import type { DoctorProfile } from '../records/doctor-profile';
import type { SettingsRecord, SpecialtiesMappings } from '../records/settings-record';
import type { SearchHistoryEntry } from '../records/user';

/** A doctor with a part of the profile: the directory is open to everyone. */
interface Doctor<Fields extends keyof DoctorProfile> {
  _id: string;
  doctorProfile: Pick<DoctorProfile, Fields>;
}

/** As a specialty's row of pictures shows them. */
export type PreviewedDoctor = Doctor<'profilePicture' | 'status'>;

type Described = 'prefix' | 'firstName' | 'lastName' | 'category' | 'summary' | 'location' | 'profilePicture';

/** As a search finds them. */
export type SearchedDoctor = Doctor<Described | 'hidden' | 'verified'>;

/** As an open specialty lists them, with the name of the first workplace alone. */
export type ListedDoctor = Doctor<Described | 'status' | 'freeAnswer' | 'currentWorkPlace' | 'badges'>;

/** By specialty: how many doctors it has, and the first of them. */
export type DoctorsListCategoryInfo = Partial<
  Record<string, { doctors: PreviewedDoctor[]; numberOfDoctors: number }>
>;

export type SearchPick = Pick<SearchHistoryEntry, 'type' | 'categoryName' | 'doctorId'>;

/** What the doctors page calls. */
export interface DirectoryMethods {
  getPredeterminedDoctorsListCategoryInfo(categories: string[]): DoctorsListCategoryInfo;
  /** Of the specialties from one position in `DoctorCategories` up to, not including, the other. */
  getDoctorsListCategoryInfo(start: number, end: number, doctorsToPreview: number): DoctorsListCategoryInfo;
  /** All doctors of the specialty, in the order of the list. */
  getDoctorsByCategory(category: string): ListedDoctor[];
  getDoctorsList(): SearchedDoctor[];
  getSpecialtiesMappingsSettings(): SpecialtiesMappings | undefined;
  /** Returns the caller's whole history, newest first. */
  saveSearchHistory(pick: SearchPick): SearchHistoryEntry[];
  /** Administrators let a doctor change places with the one before or after in the specialty's list. */
  moveDoctorUpInDoctorList(category: string, index: number): void;
  moveDoctorDownInDoctorList(category: string, index: number): void;
}

export interface DirectoryPublications {
  settingsByName(name: SettingsRecord['name']): void;
}
