/**
 * Groups parameterless readings of counts and load with switches that take the wanted state as a
 * boolean argument, even `toggleFlagState`.
 */
export interface ControlPanelMethods {
  getPatientCount(): number;
  getDoctorCount(): number;
  getQuestionCount(): number;
  getActiveConnectionsCount(): number;
  /** Percent. */
  getCpuLoad(): number;
  /** Megabytes. */
  getMemoryLoad(): number;

  toggleFlagState(flagId: string, active: boolean): void;
  updateVideoFlagSettingForCategory(category: string, isSupported: boolean): void;
  updateVideoMeetingValueForDoctor(doctorId: string, isOffered: boolean): void;
}
