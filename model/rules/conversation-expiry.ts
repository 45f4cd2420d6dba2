import type { Question } from '../records/question';
import { CONVERSATION_EXPIRY_DELAY } from '../tables/scheduled-events';

const DAY = 24 * 60 * 60 * 1000;

/** The delay runs from the device's midnight after the last change, so a whole day's changes expire together. */
export function conversationExpiresAt(updatedAt: Date): Date {
  const midnight = new Date(updatedAt.getFullYear(), updatedAt.getMonth(), updatedAt.getDate() + 1);
  return new Date(midnight.getTime() + CONVERSATION_EXPIRY_DELAY * DAY);
}

/** Conversations expire only while the scheduled-events switch is on: the caller sees to that. */
export function conversationHasExpired(question: Pick<Question, 'updatedAt' | 'type'>, now: Date): boolean {
  if (!question.updatedAt || question.type?.isForVirtualPractice) return false;
  return now > conversationExpiresAt(question.updatedAt);
}
