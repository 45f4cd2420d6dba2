import type { Question } from '../records/question';
import { CONVERSATION_EXPIRY_DELAY } from '../tables/scheduled-events';
import { HOME_ZONE, momentOf, readClock } from './time-zones';
import { formatTime, timeInPrint } from './video-meeting-slots';

/**
 * The delay runs from the platform's midnight after the last change: a whole day's changes expire together, and at the
 * same moment for everybody, so that the price that a patient sees is the one that is charged.
 */
export function conversationExpiresAt(updatedAt: Date): Date {
  const [day, ...monthAndYear] = readClock(updatedAt, HOME_ZONE).date.split('.');
  const expiryDay = Number(day) + 1 + CONVERSATION_EXPIRY_DELAY;
  return momentOf({ date: [expiryDay, ...monthAndYear].join('.'), hour: '00', minute: '00' }, HOME_ZONE);
}

/**
 * "joi, 5 februarie, la ora 24:00 (ora României)": the midnight that ends the last day, not the one that begins the next.
 * A reader in another zone reads the own time first.
 */
export function expiryInPrint(updatedAt: Date, romanian = true, readerZone?: string): string {
  const expiry = conversationExpiresAt(updatedAt);
  const lastMoment = new Date(expiry.getTime() - 1);
  const hours = (zone: string) => formatTime(expiry, zone).replace('00:00', '24:00');
  return timeInPrint({ day: lastMoment, hours, link: romanian ? 'la ora ' : 'at ' }, romanian, readerZone);
}

/** Conversations expire only while the scheduled-events switch is on: the caller sees to that. */
export function conversationHasExpired(question: Pick<Question, 'updatedAt' | 'type'>, now: Date): boolean {
  if (!question.updatedAt || question.type?.isForVirtualPractice) return false;
  return now > conversationExpiresAt(question.updatedAt);
}
