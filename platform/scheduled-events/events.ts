/*
 * Sends out scheduled events once their time has come. The timer from watchEvents calls
 * runDueEvents, which collects the due events, marks outdated and repeated ones as missed and
 * passes the rest to runEvent. That function looks up the action for the event's type in one
 * table, and the action reads the current question, user or document before it notifies anyone.
 * Progress is kept only in the event records: a check picks up an event only while both `executed`
 * and `problem` are unset.
 */
import { stringify } from '../../model/ddp/ejson';
import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { callAhead, callOf } from '../../model/rules/calls';
import { conversationHasExpired } from '../../model/rules/conversation-expiry';
import { documentHasExpired } from '../../model/rules/documents';
import { paymentIsRefunded } from '../../model/rules/payments';
import { sortedBy, nextDueFirst } from '../../model/rules/sort-order';
import { awaitsClarification } from '../../model/rules/awaited-answers';
import { FlagTypes } from '../../model/tables/feature-flags';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '../../model/tables/documents';
import { CHECK_QUEUE_FRQUENCY_SECONDS, ScheduledEventType } from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { isFlagOn } from '../data/flags';
import { isActiveDoctor } from '../doctors/doctor-profile';
import type { UserMessageName } from '../notifications/messages';
import { notifyAboutQuestion, notifyAwaitedDoctors, notifyAboutAccount } from '../notifications/notify';
import { assignNextGroup, isOpenToAll } from '../questions/assignment';
import { remindOfCall } from '../questions/calls';
import { callReminders } from './schedule';

type Properties = NonNullable<ScheduledEvent['properties']>;
type Action = (backend: Backend, properties: Properties, userId?: string) => void;

/**
 * Builds an action that ignores the event's properties and notifies the user who is stored as the
 * event's `createdBy`.
 */
const remindUser =
  (name: UserMessageName): Action =>
  (backend, _properties, userId) =>
    notifyAboutAccount(backend, backend.users.get(userId), name);

/**
 * Wraps an action that needs a question. If the question no longer exists, nothing happens and the
 * event still counts as executed.
 */
const aboutQuestion =
  (act: (backend: Backend, question: Question) => void): Action =>
  (backend, { questionId }) => {
    const question = backend.questions.get(String(questionId));
    if (question) act(backend, question);
  };

/**
 * The Record type makes the compiler demand an action for each event type, so a new type can't be
 * added without deciding here what it does.
 */
const actions: Record<ScheduledEventType, Action> = {
  [ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION]: aboutQuestion((backend, question) => {
    const { childId, type, remoteConsultation, answers = [] } = question;
    // The conditions are checked when the event runs, not when it was scheduled, because the
    // question may have changed in between.
    if (childId || remoteConsultation || paymentIsRefunded(question)) return;
    if (callAhead(question, backend.now())) return;
    // This comes before the check for active doctors, so a user who owes a clarification is told
    // even if none of the answering doctors is active.
    if (awaitsClarification(question)) return notifyAboutQuestion(backend, question, 'clarificationAwaited');
    // Without answers, `some` gives false, so a question that nobody answered causes no notice
    // that it is expiring.
    const canGoOn = answers.some(({ doctorId }) => isActiveDoctor(backend, doctorId));
    if (canGoOn && !type?.isForVirtualPractice) notifyAboutQuestion(backend, question, 'expiring');
  }),
  [ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS]: aboutQuestion(remindOfCall),
  [ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION]: aboutQuestion(remindOfCall),
  [ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT]: aboutQuestion((backend, question) => {
    if (isOpenToAll(question)) assignNextGroup(backend, question._id);
  }),
  [ScheduledEventType.TIME_EXCEEDED_NOTIFICATION]: aboutQuestion((backend, question) => {
    // The time is recorded only if notifyAwaitedDoctors reports success. Otherwise the question
    // stays unchanged.
    if (!notifyAwaitedDoctors(backend, question, 'late')) return;
    backend.questions.update(question._id, { timeExceededNotificationSentAt: backend.now() });
  }),
  [ScheduledEventType.NUDGE_NOTIFICATION]: aboutQuestion((backend, question) => {
    if (isFlagOn(backend, FlagTypes.NUDGE)) notifyAwaitedDoctors(backend, question, 'stillWaiting');
  }),
  [ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION](backend, { doctorId, document }) {
    const doctor = backend.users.get(String(doctorId));
    // The same event type serves both messages: the document's state at this moment decides
    // between 'documentExpired' and 'documentExpiring'. A missing doctor or document is checked as
    // an empty record.
    const hasExpired = documentHasExpired(
      doctor?.doctorProfile?.documents?.[String(document)] ?? {},
      backend.now(),
    );
    notifyAboutAccount(backend, doctor, hasExpired ? 'documentExpired' : 'documentExpiring', {
      document: DoctorDocumentsSettings[document as DoctorDocumentKey].displayName,
    });
  },
  [ScheduledEventType.FIRST_QUESTION_NOTIFICATION](backend, properties, userId) {
    // The reminder is pointless once the user owns any question, so the event then ends without a
    // message.
    if (backend.questions.findOne(({ owner }) => owner === userId)) return;
    remindUser('firstQuestion')(backend, properties, userId);
  },
  [ScheduledEventType.PROMOTERS_REFERRAL_NOTIFICATION]: remindUser('inviteFriends'),
  [ScheduledEventType.SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.NEW_USER_SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.USER_ANXIETIES_SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.DOCTOR_FEEDBACK_SURVEY_NOTIFICATION]: remindUser('survey'),
};

/** True if the event runs late and its message is outdated, for example a reminder of a past consultation. */
function isTooLate({ questions, now }: Backend, { properties }: ScheduledEvent): boolean {
  const question = questions.get(String(properties?.questionId));
  // Without a question, there is nothing to be late for. Events about documents or accounts
  // therefore pass and run, however old they are.
  if (!question) return false;
  if (properties?.type === ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION) {
    // While a clarification is awaited, the notice is still useful after the expiry, so only other
    // expired conversations count as too late.
    return !awaitsClarification(question) && conversationHasExpired(question, now());
  }
  const isReminder = !!properties?.type && callReminders.includes(properties.type);
  // A reminder is dropped only when the call is in the 'held' stage. If there is no call, callOf
  // gives undefined and the reminder still runs.
  return isReminder && callOf(question, now())?.stage === 'held';
}

/** Runs the event. A failed event stays pending and isn't retried automatically. */
export function runEvent(backend: Backend, { _id, properties, createdBy }: ScheduledEvent): void {
  // Set `executed` first, because the action may delete the question's pending events.
  backend.scheduledEvents.update(_id, { executed: true, problem: undefined });
  try {
    // An event without a type has no action and simply stays marked as executed.
    if (properties?.type) actions[properties.type](backend, properties, createdBy);
  } catch (error) {
    // The `problem` keeps runDueEvents from picking the event up again, while `executed: false`
    // keeps it among the pending events that schedule.ts replaces. The error is thrown again so
    // that the caller learns of it.
    backend.scheduledEvents.update(_id, { executed: false, problem: 'failed' });
    throw error;
  }
}

/** Runs the due events in order of their dates, but skips outdated and repeated reminders. */
export function runDueEvents(backend: Backend): void {
  // While the flag is off, due events stay untouched. The first check after it is turned on
  // handles all that have piled up.
  if (!isFlagOn(backend, FlagTypes.SCHEDULED_EVENTS)) return;
  const { scheduledEvents, now } = backend;
  // An event without an execution date is not due. One that is dated exactly now is.
  const due = scheduledEvents.find(
    ({ executionDate, executed, problem }) =>
      !executed && !problem && executionDate && executionDate <= now(),
  );
  const ordered = sortedBy(due, nextDueFirst);
  // Of several identical reminders, only the latest is sent.
  const subjectOf = ({ properties, createdBy }: ScheduledEvent) => stringify([properties, createdBy]);
  // A later entry with the same key overwrites the earlier one in the Map. If events 1, 2 and 3
  // are due in this order, and 1 and 3 have equal properties and creator, the key of both leads to
  // 3, so 1 is marked as missed.
  const latest = new Map(ordered.map((event) => [subjectOf(event), event._id]));
  for (const event of ordered) {
    // An event that ran earlier in this loop may have removed this event.
    if (!scheduledEvents.get(event._id)) continue;
    if (latest.get(subjectOf(event)) !== event._id || isTooLate(backend, event)) {
      // Setting `executed` as well takes the skipped event out of the pending ones, unlike a
      // failed event.
      scheduledEvents.update(event._id, { executed: true, problem: 'missed' });
      continue;
    }
    try {
      runEvent(backend, event);
    } catch (error) {
      // The error is only logged, so that one failing event doesn't hold up the others that are
      // due.
      console.error('A scheduled event failed', event, error);
    }
  }
}

/** Checks regularly for due events. Returns the function that stops the checks. */
export function watchEvents(backend: Backend): () => void {
  // The first check comes after one full interval, not immediately.
  const timer = setInterval(() => runDueEvents(backend), CHECK_QUEUE_FRQUENCY_SECONDS * 1000);
  return () => clearInterval(timer);
}
