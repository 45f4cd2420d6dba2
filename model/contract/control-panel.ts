/** The control panel's figures and switches. */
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
  /** Whether questions to the doctors of a specialty may carry a video. */
  updateVideoFlagSettingForCategory(category: string, isSupported: boolean): void;
  /** Whether the doctor offers video meetings. */
  updateVideoMeetingValueForDoctor(doctorId: string, isOffered: boolean): void;
}
