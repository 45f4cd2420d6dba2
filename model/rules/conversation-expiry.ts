import type { Question } from '../records/question';
import { CONVERSATION_EXPIRY_DELAY } from '../tables/scheduled-events';
import { HOME_ZONE, momentOf, readClock, formatDayAndHours } from './time-zones';

/** Conversations expire at midnight in Romania, whatever the device's time zone. */
export function conversationExpiresAt(updatedAt: Date): Date {
  const [day, ...monthAndYear] = readClock(updatedAt, HOME_ZONE).date.split('.');
  const expiryDay = Number(day) + 1 + CONVERSATION_EXPIRY_DELAY;
  return momentOf({ date: [expiryDay, ...monthAndYear].join('.'), hour: '00', minute: '00' }, HOME_ZONE);
}

/** Returns text like "joi, 5 februarie, la ora 24:00 (ora României)". */
export function formatExpiry(updatedAt: Date, romanian = true): string {
  const lastMoment = new Date(conversationExpiresAt(updatedAt).getTime() - 1);
  return formatDayAndHours(lastMoment, `${romanian ? 'la ora' : 'at'} 24:00`, romanian);
}

/** Conversations expire only while the scheduled-events flag is on, which this function doesn't check. */
export function conversationHasExpired(question: Pick<Question, 'updatedAt' | 'type'>, now: Date): boolean {
  if (!question.updatedAt || question.type?.isForVirtualPractice) return false;
  return now > conversationExpiresAt(question.updatedAt);
}
