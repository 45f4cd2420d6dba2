import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { conversationExpiresAt } from '../../model/rules/conversation-expiry';
import { isWaitingFor } from '../../model/rules/listed-questions';
import { HOME_ZONE } from '../../model/rules/time-zones';
import { FlagTypes } from '../../model/tables/feature-flags';
import { CHECK_QUEUE_FRQUENCY_SECONDS, ScheduledEventType } from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';
import { linkTo, NotificationTopic, notifyUser } from '../notifications/notify';
import { assignNextGroup } from '../questions/assignment';
import { agreedTime, inRomania } from '../questions/proposed-times';
import { meetingInRomania } from '../questions/slots';

type Properties = NonNullable<ScheduledEvent['properties']>;

/** A user is asked for an opinion, or reminded of something: by mail only if that was agreed to. */
const tell =
  (text: string, link: string, topic: NotificationTopic = 'marketing') =>
  (backend: Backend, _properties: Properties, userId?: string) =>
    notifyUser(backend, userId, { text, link }, topic);

/** The doctors who still have to answer the question. */
const tellDoctors =
  (textFor: (title: string) => string) =>
  (backend: Backend, { questionId }: Properties) => {
    const question = backend.questions.get(String(questionId));
    for (const { doctorId } of question?.assignedDoctors ?? []) {
      if (!isWaitingFor(question!, doctorId!)) continue;
      notifyUser(
        backend,
        doctorId,
        { text: textFor(question!.title ?? ''), ...linkTo(question!._id) },
        'account',
      );
    }
  };

/** Patient and doctor are reminded of the time that they have agreed on. */
const remindBoth =
  (textFor: (question: Question) => string | undefined) =>
  (backend: Backend, { questionId }: Properties) => {
    const question = backend.questions.get(String(questionId));
    const text = question && textFor(question);
    if (!text) return;
    for (const userId of [question.owner, question.chosenDoctor]) {
      notifyUser(backend, userId, { text, ...linkTo(question._id) }, 'account');
    }
  };

const survey = tell('Ne ajuți cu părerea ta? Durează un minut.', 'help');

/**
 * What an event does when its time has come; by then it may have nothing to do any more. `userId` is whose event it is.
 */
const actions: Record<
  ScheduledEventType,
  (backend: Backend, properties: Properties, userId?: string) => void
> = {
  [ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION](backend, { questionId }) {
    const { _id, owner, title, childId, type, updatedAt } = backend.questions.get(String(questionId)) ?? {};
    if (!updatedAt || childId || type?.isForVirtualPractice) return;
    const day = conversationExpiresAt(updatedAt).toLocaleDateString('ro-RO', {
      timeZone: HOME_ZONE,
    });
    const text = `Conversația „${title}” expiră pe ${day}. Până atunci poți continua la preț redus.`;
    notifyUser(backend, owner, { text, ...linkTo(_id!) }, 'account');
  },
  [ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS]: remindBoth((question) => {
    const time = meetingInRomania(question);
    return time && `Ai o consultație video: ${time}.`;
  }),
  [ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION]: remindBoth((question) => {
    const time = agreedTime(question);
    return time && `Consultația „${question.title}” începe în curând: ${inRomania(time)}.`;
  }),
  [ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT](backend, { questionId }) {
    const { acceptedBy, answers } = backend.questions.get(String(questionId)) ?? {};
    if (!acceptedBy && !answers?.length) assignNextGroup(backend, String(questionId));
  },
  [ScheduledEventType.TIME_EXCEEDED_NOTIFICATION]: tellDoctors(
    (title) => `Timpul de răspuns pentru întrebarea „${title}” a fost depășit.`,
  ),
  [ScheduledEventType.NUDGE_NOTIFICATION]: tellDoctors(
    (title) => `Un pacient așteaptă răspunsul tău la întrebarea „${title}”.`,
  ),
  [ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION]: (backend, { doctorId }) =>
    notifyUser(
      backend,
      String(doctorId),
      {
        text: 'Un document al tău expiră în curând. Te rugăm să încarci unul nou.',
        link: 'profile/documents',
      },
      'account',
    ),
  [ScheduledEventType.FIRST_QUESTION_NOTIFICATION](backend, properties, userId) {
    if (backend.questions.findOne(({ owner }) => owner === userId)) return;
    tell('Ai o întrebare despre sănătatea ta? Un doctor îți răspunde în scris.', 'doctors/overview')(
      backend,
      properties,
      userId,
    );
  },
  [ScheduledEventType.PROMOTERS_REFERRAL_NOTIFICATION]: tell(
    'Invită-ți prietenii pe Kelvora și câștigați amândoi.',
    'profile/ambassador-referral',
  ),
  [ScheduledEventType.SURVEY_NOTIFICATION]: survey,
  [ScheduledEventType.NEW_USER_SURVEY_NOTIFICATION]: survey,
  [ScheduledEventType.USER_ANXIETIES_SURVEY_NOTIFICATION]: survey,
  [ScheduledEventType.DOCTOR_FEEDBACK_SURVEY_NOTIFICATION]: survey,
};

/** An event that fails stays pending, for somebody to look at. */
export function runEvent(backend: Backend, { _id, properties, createdBy }: ScheduledEvent): void {
  if (properties?.type) actions[properties.type](backend, properties, createdBy);
  backend.scheduledEvents.update(_id, { executed: true });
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
