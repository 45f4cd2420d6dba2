import type { Chat } from '../records/chat';
import type { DynamicDoctorsGroups } from '../records/settings-record';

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
  getDynamicDoctorsGroups(): DynamicDoctorsGroups | undefined;
}

export interface ControlPanelPublications {
  chat(chatId: string): void;
  /** Those that no agent has read come first, then the oldest. */
  chats(
    search: string | null | undefined,
    limit: number,
    ownerType: Chat['ownerType'],
    closed: boolean,
  ): void;
  /** One chat of each of these users who has any: the open one, else the latest. */
  currentUsersChats(userIds: readonly string[]): void;
  connections(userIds: readonly string[]): void;
}
