import type { DynamicDoctorsGroups, DynamicQuestionsCategories } from '../records/settings-record';

/** Settings for questions to the first available doctor of a specialty. */
export interface DynamicQuestionsMethods {
  getDynamicQuestionsSettings(): DynamicQuestionsCategories | undefined;
  updateDynamicQuestionSettings(
    specialty: string,
    value: boolean | string,
    field: 'categories' | 'categories_response_time',
  ): void;
  getDynamicDoctorsGroups(): DynamicDoctorsGroups | undefined;
  /** `group` is an index that starts at 0. */
  addDoctorToDynamicGroup(doctorId: string, specialty: string, group: number): void;
  deleteDoctorFromGroup(doctorId: string, specialty: string): void;
  addNewGroupToCategory(specialty: string): void;
  deleteGroupFromCategory(group: number, specialty: string): void;
}
