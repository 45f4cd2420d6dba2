/*
 * Declares the calls that read and change the settings of dynamic questions and the groups of
 * doctors within each specialty.
 */
import type { DynamicDoctorsGroups, DynamicQuestionsCategories } from '../records/settings-record';

export interface DynamicQuestionsMethods {
  getDynamicQuestionsSettings(): DynamicQuestionsCategories | undefined;
  /**
   * The types don't tie `value` to `field`, so the compiler accepts a boolean or a text with
   * either field.
   */
  updateDynamicQuestionSettings(
    specialty: string,
    value: boolean | string,
    field: 'categories' | 'categories_response_time',
  ): void;
  getDynamicDoctorsGroups(): DynamicDoctorsGroups | undefined;
  /** `group` is the index of a group of doctors. */
  addDoctorToDynamicGroup(doctorId: string, specialty: string, group: number): void;
  /**
   * Takes no group index, unlike the call that adds a doctor.
   */
  deleteDoctorFromGroup(doctorId: string, specialty: string): void;
  addNewGroupToCategory(specialty: string): void;
  deleteGroupFromCategory(group: number, specialty: string): void;
}
