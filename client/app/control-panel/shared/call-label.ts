import type { Question } from '@model/records/question';
import { callAhead } from '@model/rules/calls';
import { writtenTime } from '@model/rules/consultation-dates';
import { HOME_ZONE, readClock } from '@model/rules/time-zones';
import { formatCallTime } from '@model/rules/video-meeting-slots';
import type { RowLabel } from './row-label';

/** Returns a label with the agreed time of a phone or video call, in Romanian time. Undefined after the call. */
export function callLabel(question: Question, now: Date): RowLabel<never> | undefined {
  const call = callAhead(question, now);
  return (
    call && {
      icons: ['calendar'],
      text: writtenTime(readClock(call.startingTime, HOME_ZONE)),
      tooltip: `Consultație: ${formatCallTime(call)}`,
    }
  );
}
