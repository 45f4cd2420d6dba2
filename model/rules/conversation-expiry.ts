import type { Question } from '../records/question';
import { CONVERSATION_EXPIRY_DELAY } from '../tables/scheduled-events';
import { HOME_ZONE, momentOf, readClock, formatDayAndHours } from './time-zones';

/** Returns midnight in Romanian time, so that the expiry doesn't depend on the device's time zone. */
export function conversationExpiresAt(updatedAt: Date): Date {
  const [day, ...monthAndYear] = readClock(updatedAt, HOME_ZONE).date.split('.');
  const expiryDay = Number(day) + 1 + CONVERSATION_EXPIRY_DELAY;
  return momentOf({ date: [expiryDay, ...monthAndYear].join('.'), hour: '00', minute: '00' }, HOME_ZONE);
}

/** Returns text like "joi, 5 februarie, la ora 24:00 (ora României)", which names the last valid day. */
export function formatExpiry(updatedAt: Date, romanian = true): string {
  const lastMoment = new Date(conversationExpiresAt(updatedAt).getTime() - 1);
  return formatDayAndHours(lastMoment, `${romanian ? 'la ora' : 'at'} 24:00`, romanian);
}

/** Doesn't check the scheduled-events flag, without which conversations don't expire. */
export function conversationHasExpired(question: Pick<Question, 'updatedAt' | 'type'>, now: Date): boolean {
  if (!question.updatedAt || question.type?.isForVirtualPractice) return false;
  return now > conversationExpiresAt(question.updatedAt);
}
