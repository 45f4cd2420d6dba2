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
  deleteGroupFromCategory(group: number, specialty: string): void;
}
