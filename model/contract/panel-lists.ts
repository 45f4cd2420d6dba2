/*
 * Declares the counts and paged lists behind administration tables, and the calls that run or
 * delete scheduled events. A count takes the filters of its list without `skip` and `limit`, so
 * both must get the same filter values for the total to fit the rows. The filter types are looked
 * up in the filter interfaces, so a change there carries over to these signatures.
 */
import type { UserRole } from '../records/user';
import type {
  CodesFilter,
  PanelQuestionsFilter,
  ScheduledEventsFilter,
  UsersFilter,
} from '../rules/panel-lists';

export interface PanelListMethods {
  /**
   * `search` comes second here but fourth in the `users` publication, so the two argument lists
   * can't be shared.
   */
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
  executeEvent(eventId: string): void;
  deleteScheduledEvent(eventId: string): void;
  /**
   * `search` precedes `executed` here, but follows it in the 'scheduled-events' publication.
   */
  scheduledEventsCount(type: string, search: string, executed: ScheduledEventsFilter['executed']): number;
}

export interface PanelListPublications {
  /**
   * `skip` counts records, not pages: with a `limit` of 20, the third page needs a `skip` of 40.
   */
  users(
    role: UserRole,
    activated: UsersFilter['activated'],
    patientType: UsersFilter['patientType'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  doctorsPanel(doctorIds: readonly string[]): void;
  assignDoctors(): void;
  onlineDoctors(): void;
  /** Newest first. */
  'control-panel-questions'(
    assigned: PanelQuestionsFilter['assigned'],
    answered: PanelQuestionsFilter['answered'],
    type: PanelQuestionsFilter['type'],
    search: PanelQuestionsFilter['search'],
    skip: number,
    limit: number,
  ): void;
  /** Newest first. */
  codes(
    type: string,
    activated: CodesFilter['activated'],
    used: CodesFilter['used'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  codeById(codeId: string): void;
  /** Either one page of invoices, starting at 1, or all invoices of a period. Days have the format "YYYY-MM-DD". */
  invoices(pageOrPeriod: number | { start: string; end: string }): void;
  'scheduled-events'(
    type: string,
    executed: ScheduledEventsFilter['executed'],
    search: string,
    skip: number,
    limit: number,
  ): void;
  /**
   * Has no `skip` or `limit`, so the caller can't page through the events of a question.
   */
  scheduledEventsByQuestionId(type: string, questionId: string): void;
}
