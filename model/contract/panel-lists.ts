import type { UserRole } from '../records/user';
import type {
  CodesFilter,
  PanelQuestionsFilter,
  ScheduledEventsFilter,
  UsersFilter,
} from '../rules/panel-lists';

/** How many records the control panel's lists have in all, and what can be done with scheduled events. */
export interface PanelListMethods {
  usersCount(
    role: UserRole,
    search: string,
    activated: UsersFilter['activated'],
    patientType: UsersFilter['patientType'],
  ): number;
  controlPanelQuestionsCount(
    assigned: PanelQuestionsFilter['assigned'],
    answered: PanelQuestionsFilter['answered'],
    type: PanelQuestionsFilter['type'],
    search: PanelQuestionsFilter['search'],
  ): number;
  /** Runs a pending event now. */
  executeEvent(eventId: string): void;
  deleteScheduledEvent(eventId: string): void;
  scheduledEventsCount(type: string, search: string, executed: ScheduledEventsFilter['executed']): number;
}

/** The control panel's lists, a page at a time, and what their rows need besides. */
export interface PanelListPublications {
  users(
    role: UserRole,
    activated: UsersFilter['activated'],
    patientType: UsersFilter['patientType'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  doctorsPanel(doctorIds: readonly string[]): void;
  /** The doctors who can be given a question. */
  assignDoctors(): void;
  onlineDoctors(): void;
  /** The newest first. */
  'control-panel-questions'(
    assigned: PanelQuestionsFilter['assigned'],
    answered: PanelQuestionsFilter['answered'],
    type: PanelQuestionsFilter['type'],
    search: PanelQuestionsFilter['search'],
    skip: number,
    limit: number,
  ): void;
  /** The newest first. */
  codes(
    type: string,
    activated: CodesFilter['activated'],
    used: CodesFilter['used'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  codeById(codeId: string): void;
  /** A page, from 1, or the days from `start` to `end`, "YYYY-MM-DD". */
  invoices(pageOrPeriod: number | { start: string; end: string }): void;
  'scheduled-events'(
    type: string,
    executed: ScheduledEventsFilter['executed'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  scheduledEventsByQuestionId(type: string, questionId: string): void;
}
