import type { DynamicDoctorsGroups, DynamicQuestionsCategories } from '../records/settings-record';

/** How questions to the first available doctor of a specialty are offered and handed out. */
export interface DynamicQuestionsMethods {
  getDynamicQuestionsSettings(): DynamicQuestionsCategories | undefined;
  updateDynamicQuestionSettings(
    specialty: string,
    value: boolean | string,
    field: 'categories' | 'categories_response_time',
  ): void;
  /** With an entry for every specialty. */
  getDynamicDoctorsGroups(): DynamicDoctorsGroups | undefined;
  /** Groups are numbered from 0. */
  addDoctorToDynamicGroup(doctorId: string, specialty: string, group: number): void;
  deleteDoctorFromGroup(doctorId: string, specialty: string): void;
  addNewGroupToCategory(specialty: string): void;
  /** Groups are named by their place: refused if another one, or one with other doctors, stands there by now. */
  deleteGroupFromCategory(group: number, specialty: string, doctorIds?: readonly string[]): void;
}
