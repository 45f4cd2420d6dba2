/*
 * Puts future events into the queue and keeps them in step with the questions, calls and documents
 * they concern. The functions for groups, calls and late answers go through `replace`, which
 * removes the question's pending events of the given types before it adds new ones. Document
 * reminders do the same by doctor and document, as they have no question. All insertions end in
 * `queue`, which refuses times that aren't in the future, so callers can pass calculated times
 * without checking them.
 */
import type { DoctorDocument } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { consultationMoment } from '../../model/rules/consultation-dates';
import { callAhead, standingProposal } from '../../model/rules/calls';
import type { DoctorDocumentKey } from '../../model/tables/documents';
import { DAY, HOUR, MINUTE } from '../../model/tables/durations';
import { REMOTE_CONSULTATION_REMINDER_DELTA } from '../../model/tables/limits';
import {
  CONVERSATION_EXPIRY_NOTIFICATION_DELAY,
  LAST_VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
  PRIOR_DOCUMENT_EXPIRY_NOTIFICATION,
  ScheduledEventType,
  VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
} from '../../model/tables/scheduled-events';
import { QuestionResponseTime } from '../../model/tables/question-kinds';
import type { Backend } from '../backend';

/** Time that a group of doctors has before the next group gets the question too. */
const HOURS_TO_ACCEPT = 1;

/** Queues the event. Returns false if its time has passed. */
function queue(
  { scheduledEvents, now }: Backend,
  properties: ScheduledEvent['properties'],
  createdBy: string | undefined,
  time: number,
): boolean {
  // A time equal to now is refused too, so an event is inserted only if it lies ahead.
  if (time <= now().getTime()) return false;
  scheduledEvents.insert({
    properties,
    createdBy,
    initializedAt: now(),
    executionDate: new Date(time),
  });
  return true;
}

/**
 * The question's owner becomes the event's `createdBy`, which runEvent later hands to the action
 * as the user id.
 */
const schedule = (
  backend: Backend,
  type: ScheduledEventType,
  { _id: questionId, owner }: Question,
  time: number,
): boolean => queue(backend, { type, questionId }, owner, time);

/**
 * Finds events that haven't been executed, which includes overdue ones and ones that failed,
 * because runEvent resets `executed` after an error.
 */
const pending = ({ scheduledEvents }: Backend, type: ScheduledEventType, questionId: string) =>
  scheduledEvents.find(
    ({ properties, executed }) =>
      properties?.type === type && properties.questionId === questionId && !executed,
  );

/**
 * Considers only events that are still ahead. An overdue or failed assignment is pending as well,
 * but is no longer the next one.
 */
export const nextGroupEvent = (backend: Backend, questionId: string): ScheduledEvent | undefined =>
  pending(backend, ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT, questionId).find(
    ({ executionDate }) => executionDate! > backend.now(),
  );

/**
 * Restarts the waiting time for the question: called at 10:00, it leaves a single pending
 * assignment, at 11:00.
 */
export function scheduleNextGroup(backend: Backend, question: Question): void {
  const type = ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT;
  replace(backend, [type], question, [[type, backend.now().getTime() + HOURS_TO_ACCEPT * HOUR]]);
}

/** Replaces the question's pending events of these types. Returns false if there were none. */
function replace(
  backend: Backend,
  types: ScheduledEventType[],
  question: Question,
  events: [type: ScheduledEventType, time: number][] = [],
): boolean {
  // The earlier events are collected before the new ones are inserted, because both have the same
  // types and question and couldn't be told apart afterwards. An event that is running right now
  // is already marked as executed, so its own action doesn't remove it here.
  const earlier = types.flatMap((type) => pending(backend, type, question._id));
  earlier.forEach(({ _id }) => backend.scheduledEvents.remove(_id));
  events.forEach(([type, time]) => schedule(backend, type, question, time));
  // The result tells only whether something was pending before, not whether the new events were
  // accepted by the queue.
  return earlier.length > 0;
}

/**
 * Both types are always replaced or cancelled together, so a change from one kind of call to the
 * other leaves no old reminder behind. The check for late events in events.ts uses the same list.
 */
export const callReminders: ScheduledEventType[] = [
  ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS,
  ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION,
];

/**
 * Passing no new events turns the replacement into a plain removal.
 */
export const cancelCallReminders = (backend: Backend, question: Question): boolean =>
  replace(backend, callReminders, question);

/**
 * Derives the reminders anew from the question's current state, so it can be called again after
 * each change to the call or its proposed dates.
 */
export function scheduleCallReminders(backend: Backend, question: Question): void {
  const { VIDEO_MEETING_NOTIFICATIONS, REMOTE_CONSULTATION_NOTIFICATION } = ScheduledEventType;
  const start = callAhead(question, backend.now())?.startingTime.getTime();
  const proposed = standingProposal(question)?.remoteConsultation.consultationDates ?? [];
  // Without proposals, this is -Infinity, because Math.max has no arguments. The value is used
  // only if `proposed` has entries.
  const lastProposed = Math.max(...proposed.map((time) => consultationMoment(time).getTime()));
  const events = (): [ScheduledEventType, number][] => {
    // With no call ahead, one event is set for the last proposed moment: proposals for 10:00 and
    // 14:00 give an event at 14:00. With no proposals either, the list is empty and old reminders
    // are just removed.
    if (!start) return proposed.length ? [[REMOTE_CONSULTATION_NOTIFICATION, lastProposed]] : [];
    if (question.remoteConsultation) {
      // The delta is in minutes. A start at 15:00 with a delta of 30, for example, would give
      // 14:30.
      return [[REMOTE_CONSULTATION_NOTIFICATION, start - REMOTE_CONSULTATION_REMINDER_DELTA * MINUTE]];
    }
    // The two reminders differ only in their dates. If the call is so near that one of these times
    // has passed, `queue` drops that one and keeps the other. If both are due at the same check,
    // runDueEvents sends only the later one.
    return [VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE, LAST_VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE].map(
      (hours) => [VIDEO_MEETING_NOTIFICATIONS, start - hours * HOUR],
    );
  };
  replace(backend, callReminders, question, events());
}

/** Schedules two reminders, a day apart, for doctors who haven't answered in time. */
export function scheduleLateReminders(backend: Backend, question: Question, since = backend.now()): void {
  const { TIME_EXCEEDED_NOTIFICATION, NUDGE_NOTIFICATION } = ScheduledEventType;
  const hours = question.type?.responseTimeHours ?? QuestionResponseTime.STANDARD;
  // With `since` on Monday at 09:00 and a response time of 24 hours, the first reminder is due on
  // Tuesday at 09:00 and the second on Wednesday at 09:00.
  const promised = since.getTime() + hours * HOUR;
  replace(backend, [TIME_EXCEEDED_NOTIFICATION, NUDGE_NOTIFICATION], question, [
    [TIME_EXCEEDED_NOTIFICATION, promised],
    [NUDGE_NOTIFICATION, promised + DAY],
  ]);
}

/**
 * Only adds a notice, without removing an earlier one, because it calls `schedule` directly and
 * not `replace`.
 */
export const scheduleExpiryNotice = (backend: Backend, question: Question): boolean =>
  schedule(
    backend,
    ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION,
    question,
    backend.now().getTime() + CONVERSATION_EXPIRY_NOTIFICATION_DELAY * DAY,
  );

const documentReminders = ({ scheduledEvents }: Backend, doctorId: string, document: DoctorDocumentKey) =>
  scheduledEvents.find(
    ({ properties, executed }) =>
      !executed &&
      properties?.type === ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION &&
      properties.doctorId === doctorId &&
      properties.document === document,
  );

/** Schedules one reminder before the document expires. Returns false if the date is missing or too close. */
export function scheduleDocumentReminder(
  backend: Backend,
  doctorId: string,
  document: DoctorDocumentKey,
  expiryDate: Date | undefined,
): boolean {
  // The old reminder goes first, even if no new one follows, so clearing the expiry date also
  // cancels the reminder.
  documentReminders(backend, doctorId, document).forEach(({ _id }) => backend.scheduledEvents.remove(_id));
  if (!expiryDate) return false;
  const time = expiryDate.getTime() - PRIOR_DOCUMENT_EXPIRY_NOTIFICATION * DAY;
  const type = ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION;
  // The doctor is both the subject and the `createdBy` of the event.
  return queue(backend, { type, doctorId, document }, doctorId, time);
}

export function moveDocumentReminder(
  backend: Backend,
  doctorId: string,
  document: DoctorDocumentKey,
  { expiryDate, verified }: DoctorDocument,
): void {
  // An unverified document gets no first reminder, but one that is already pending follows the new
  // date. For a verified document, the reminder is scheduled in either case.
  if (!verified && !documentReminders(backend, doctorId, document).length) return;
  scheduleDocumentReminder(backend, doctorId, document, expiryDate);
}
