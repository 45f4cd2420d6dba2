import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { awaitsClarification } from '../../model/rules/listed-questions';
import { FlagTypes } from '../../model/tables/feature-flags';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '../../model/tables/documents';
import { CHECK_QUEUE_FRQUENCY_SECONDS, ScheduledEventType } from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';
import { isActiveDoctor } from '../doctors/doctor-profile';
import type { UserMessageName } from '../notifications/messages';
import { tell, tellAwaited, tellUser } from '../notifications/notify';
import { assignNextGroup, isOpenToAll } from '../questions/assignment';
import { remindOfCall } from '../questions/calls';

type Properties = NonNullable<ScheduledEvent['properties']>;
type Action = (backend: Backend, properties: Properties, userId?: string) => void;

/** A user is asked for an opinion, or reminded of something. */
const remindUser =
  (name: UserMessageName): Action =>
  (backend, _properties, userId) =>
    tellUser(backend, backend.users.get(userId), name);

const aboutQuestion =
  (act: (backend: Backend, question: Question) => void): Action =>
  (backend, { questionId }) => {
    const question = backend.questions.get(String(questionId));
    if (question) act(backend, question);
  };

/**
 * What an event does when its time has come; by then it may have nothing to do any more. `userId` is whose event it is.
 */
const actions: Record<ScheduledEventType, Action> = {
  [ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION]: aboutQuestion((backend, question) => {
    const { childId, type, remoteConsultation, answers = [] } = question;
    if (childId || remoteConsultation) return;
    if (awaitsClarification(question)) return tell(backend, question, 'clarificationAwaited');
    // Of a doctor who has left, nobody can ask anything else.
    const canGoOn = answers.some(({ doctorId }) => isActiveDoctor(backend, doctorId));
    if (canGoOn && !type?.isForVirtualPractice) tell(backend, question, 'expiring');
  }),
  [ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS]: aboutQuestion(remindOfCall),
  [ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION]: aboutQuestion(remindOfCall),
  [ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT]: aboutQuestion((backend, question) => {
    if (isOpenToAll(question)) assignNextGroup(backend, question._id);
  }),
  [ScheduledEventType.TIME_EXCEEDED_NOTIFICATION]: aboutQuestion((backend, question) => {
    if (!tellAwaited(backend, question, 'late')) return;
    backend.questions.update(question._id, { timeExceededNotificationSentAt: backend.now() });
  }),
  [ScheduledEventType.NUDGE_NOTIFICATION]: aboutQuestion((backend, question) => {
    if (isOn(backend, FlagTypes.NUDGE)) tellAwaited(backend, question, 'stillWaiting');
  }),
  [ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION]: (backend, { doctorId, document }) =>
    tellUser(backend, backend.users.get(String(doctorId)), 'documentExpiring', {
      document: DoctorDocumentsSettings[document as DoctorDocumentKey].displayName,
    }),
  [ScheduledEventType.FIRST_QUESTION_NOTIFICATION](backend, properties, userId) {
    if (backend.questions.findOne(({ owner }) => owner === userId)) return;
    remindUser('firstQuestion')(backend, properties, userId);
  },
  [ScheduledEventType.PROMOTERS_REFERRAL_NOTIFICATION]: remindUser('inviteFriends'),
  [ScheduledEventType.SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.NEW_USER_SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.USER_ANXIETIES_SURVEY_NOTIFICATION]: remindUser('survey'),
  [ScheduledEventType.DOCTOR_FEEDBACK_SURVEY_NOTIFICATION]: remindUser('survey'),
};

/** An event that fails stays pending, for somebody to look at. */
export function runEvent(backend: Backend, { _id, properties, createdBy }: ScheduledEvent): void {
  // Marked before it acts: what is scheduled anew takes the place of events that are pending.
  backend.scheduledEvents.update(_id, { executed: true });
  try {
    if (properties?.type) actions[properties.type](backend, properties, createdBy);
  } catch (error) {
    backend.scheduledEvents.update(_id, { executed: false });
    throw error;
  }
}

/** Runs the events whose time has come since then, unless they have run already. */
export function runDueEvents(backend: Backend, since: Date): void {
  if (!isOn(backend, FlagTypes.SCHEDULED_EVENTS)) return;
  const now = backend.now();
  const due = backend.scheduledEvents.find(
    ({ executionDate, executed }) =>
      !executed && executionDate && executionDate > since && executionDate <= now,
  );
  for (const event of due) {
    try {
      runEvent(backend, event);
    } catch (error) {
      console.error('A scheduled event failed', event, error);
    }
  }
}

/** Looks regularly for events to run. Yields what ends it. */
export function watchEvents(backend: Backend): () => void {
  let checkedAt = backend.now();
  const timer = setInterval(() => {
    const since = checkedAt;
    checkedAt = backend.now();
    runDueEvents(backend, since);
  }, CHECK_QUEUE_FRQUENCY_SECONDS * 1000);
  return () => clearInterval(timer);
}
