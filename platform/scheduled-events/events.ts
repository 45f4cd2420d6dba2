import type { ScheduledEvent } from '../../model/records/scheduled-event';
import { conversationExpiresAt } from '../../model/rules/conversation-expiry';
import { HOME_ZONE } from '../../model/rules/time-zones';
import { generateMeetingDetails } from '../../model/rules/video-meeting-slots';
import { FlagTypes } from '../../model/tables/feature-flags';
import { CHECK_QUEUE_FRQUENCY_SECONDS, ScheduledEventType } from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';
import { linkTo, notifyUser } from '../notifications/notify';
import { assignNextGroup } from '../questions/assignment';
import { agreedTime, inRomania } from '../questions/proposed-times';

/** What an event does when its time has come; by then it may have nothing to do any more. */
const actions: Partial<Record<ScheduledEventType, (backend: Backend, questionId: string) => void>> = {
  [ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION](backend, questionId) {
    const { owner, title, childId, type, updatedAt } = backend.questions.get(questionId) ?? {};
    if (!updatedAt || childId || type?.isForVirtualPractice) return;
    const day = conversationExpiresAt(updatedAt).toLocaleDateString('ro-RO', {
      timeZone: HOME_ZONE,
    });
    const text = `Conversația „${title}” expiră pe ${day}. Până atunci poți continua la preț redus.`;
    notifyUser(backend, owner, { text, ...linkTo(questionId) }, 'account');
  },
  [ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS](backend, questionId) {
    const question = backend.questions.get(questionId);
    const meeting = question && generateMeetingDetails(question);
    if (!meeting) return;
    const text = `Ai o consultație video: ${meeting.dateStr}, ${meeting.intervalStr} (ora României).`;
    for (const userId of [question.owner, question.chosenDoctor]) {
      notifyUser(backend, userId, { text, ...linkTo(questionId) }, 'account');
    }
  },
  [ScheduledEventType.REMOTE_CONSULTATION_NOTIFICATION](backend, questionId) {
    const question = backend.questions.get(questionId);
    const time = question && agreedTime(question);
    if (!time) return;
    const text = `Consultația „${question.title}” începe în curând: ${inRomania(time)}.`;
    for (const userId of [question.owner, question.chosenDoctor]) {
      notifyUser(backend, userId, { text, ...linkTo(questionId) }, 'account');
    }
  },
  [ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT](backend, questionId) {
    const { acceptedBy, answers } = backend.questions.get(questionId) ?? {};
    if (!acceptedBy && !answers?.length) assignNextGroup(backend, questionId);
  },
};

/** An event that fails stays pending, for somebody to look at. */
export function runEvent(backend: Backend, { _id, properties }: ScheduledEvent): void {
  const { type, questionId } = properties ?? {};
  if (type) actions[type]?.(backend, String(questionId));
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
