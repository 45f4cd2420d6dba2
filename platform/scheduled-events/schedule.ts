import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { consultationMoment } from '../../model/rules/consultation-dates';
import type { DoctorDocumentKey } from '../../model/tables/documents';
import { REMOTE_CONSULTATION_REMINDER_DELTA } from '../../model/tables/limits';
import {
  CONVERSATION_EXPIRY_NOTIFICATION_DELAY,
  LAST_VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
  PRIOR_DOCUMENT_EXPIRY_NOTIFICATION,
  ScheduledEventType,
  VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
} from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { agreedTime } from '../questions/proposed-times';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/** Of one group of doctors, before the next one is asked too. */
const HOURS_TO_ACCEPT = 1;

/** Tells whether there is still time for it. */
function queue(
  { scheduledEvents, now }: Backend,
  properties: ScheduledEvent['properties'],
  createdBy: string | undefined,
  time: number,
): boolean {
  if (time <= now().getTime()) return false;
  scheduledEvents.insert({
    properties,
    createdBy,
    initializedAt: now(),
    executionDate: new Date(time),
  });
  return true;
}

const schedule = (
  backend: Backend,
  type: ScheduledEventType,
  { _id: questionId, owner }: Question,
  time: number,
): boolean => queue(backend, { type, questionId }, owner, time);

const pending = ({ scheduledEvents, now }: Backend, type: ScheduledEventType, questionId: string) =>
  scheduledEvents.find(
    ({ properties, executionDate, executed }) =>
      properties?.type === type &&
      properties.questionId === questionId &&
      !executed &&
      executionDate! > now(),
  );

/** What will send the question to its next group of doctors. */
export const nextGroupEvent = (backend: Backend, questionId: string): ScheduledEvent | undefined =>
  pending(backend, ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT, questionId)[0];

/** The next group of doctors gets the question, unless somebody takes it before. */
export const scheduleNextGroup = (backend: Backend, question: Question): boolean =>
  schedule(
    backend,
    ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT,
    question,
    backend.now().getTime() + HOURS_TO_ACCEPT * HOUR,
  );

/** Both sides are reminded of their video meeting, a day and an hour before: of one that was moved, at its new time. */
export function scheduleMeetingReminders(backend: Backend, question: Question): void {
  const start = question.videoMeetingDetails?.interval?.startingTime.getTime();
  if (!start) return;
  const earlier = pending(backend, ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS, question._id);
  earlier.forEach(({ _id }) => backend.scheduledEvents.remove(_id));
  for (const hours of [
    VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
    LAST_VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE,
  ]) {
    schedule(backend, ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS, question, start - hours * HOUR);
  }
}

/** Both sides are reminded of the consultation that they have agreed on. */
export function scheduleConsultationReminder(backend: Backend, question: Question): void {
  const time = agreedTime(question);
  if (!time) return;
  schedule(
    backend,
    ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION,
    question,
    consultationMoment(time).getTime() - REMOTE_CONSULTATION_REMINDER_DELTA * MINUTE,
  );
}

/** The patient learns in time that an answered conversation is about to expire. */
export const scheduleExpiryNotice = (backend: Backend, question: Question): boolean =>
  schedule(
    backend,
    ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION,
    question,
    backend.now().getTime() + CONVERSATION_EXPIRY_NOTIFICATION_DELAY * 24 * HOUR,
  );

const documentReminders = ({ scheduledEvents }: Backend, doctorId: string, document: DoctorDocumentKey) =>
  scheduledEvents.find(
    ({ properties, executed }) =>
      !executed &&
      properties?.type === ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION &&
      properties.doctorId === doctorId &&
      properties.document === document,
  );

/** The doctor is reminded once, some days before the document expires. Tells whether there is still time for it. */
export function scheduleDocumentReminder(
  backend: Backend,
  doctorId: string,
  document: DoctorDocumentKey,
  expiryDate: Date | undefined,
): boolean {
  documentReminders(backend, doctorId, document).forEach(({ _id }) => backend.scheduledEvents.remove(_id));
  if (!expiryDate) return false;
  const time = expiryDate.getTime() - PRIOR_DOCUMENT_EXPIRY_NOTIFICATION * 24 * HOUR;
  const type = ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION;
  return queue(backend, { type, doctorId, document }, doctorId, time);
}

/** A reminder that waits follows the document to its new date, and goes with its file. */
export function moveDocumentReminder(
  backend: Backend,
  doctorId: string,
  document: DoctorDocumentKey,
  expiryDate: Date | undefined,
): void {
  if (!documentReminders(backend, doctorId, document).length) return;
  scheduleDocumentReminder(backend, doctorId, document, expiryDate);
}
