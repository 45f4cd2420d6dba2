import type { Chat } from '../records/chat';
import type { DynamicDoctorsGroups } from '../records/settings-record';
import type { UserRole } from '../records/user';
import type { DiscountType } from '../tables/codes';
import type { ScheduledEventType } from '../tables/scheduled-events';

/** A filter as the panel's address holds it; anything else, or nothing, doesn't filter. */
type Filter<Value extends string> = Value | 'all' | null | undefined;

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

/** The control panel's lists, most of them a page at a time. */
export interface ControlPanelPublications {
  users(
    role: UserRole,
    activated: Filter<'true' | 'false'>,
    patientType: Filter<'ambassadors'>,
    search: string,
    skip: number,
    limit: number,
  ): void;
  doctorsPanel(doctorIds: readonly string[]): void;
  /** The doctors who can be given a question. */
  assignDoctors(): void;
  onlineDoctors(): void;
  'control-panel-questions'(
    assigned: Filter<'true' | 'false'>,
    answered: Filter<'true' | 'false'>,
    type: Filter<'paid' | 'free'>,
    search: string | null | undefined,
    skip: number,
    limit: number,
  ): void;
  codes(
    type: DiscountType,
    activated: 'true' | 'false',
    used: Filter<'used' | 'unused'>,
    search: string,
    skip: number,
    limit: number,
  ): void;
  codeById(codeId: string): void;
  /** A page, from 1, or the days from `start` to `end`, "YYYY-MM-DD". */
  invoices(pageOrPeriod: number | { start: string; end: string }): void;
  'scheduled-events'(
    type: ScheduledEventType,
    executed: 'true' | 'false',
    search: string,
    skip: number,
    limit: number,
  ): void;
  scheduledEventsByQuestionId(type: ScheduledEventType, questionId: string): void;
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
  /** A page, from 1. Doctors read it too, without the hidden items. */
  'doctors-news'(page: number): void;
}
