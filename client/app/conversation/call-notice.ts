import type { Question } from '@model/records/question';
import { callOf, CallStage } from '@model/rules/calls';

const notices: Partial<Record<CallStage, string>> = {
  off: 'Consultația nu mai are loc.',
  missed: 'Consultația nu a avut loc. Căutăm altă oră și te anunțăm.',
  refunded: 'Plata consultației a fost restituită.',
};

/**
 * Returns a notice if the phone or video call was cancelled, missed or refunded. `isPlanner` is true for a doctor who has
 * to propose the next time.
 */
export function callNotice(question: Question, now: Date, isPlanner = false): string | undefined {
  const stage = callOf(question, now)?.stage;
  if (stage === 'missed' && isPlanner) return 'Consultația nu a avut loc.';
  return stage && notices[stage];
}
