import type { Question } from '@model/records/question';
import { callOf } from '@model/rules/calls';
import { isClosed } from '@model/rules/payments';

type VideoMeetingStatus =
  | 'questionNotPaid'
  /** It was paid back, or an administrator has ended the question. */
  | 'meetingCancelled'
  /** Its hour has passed without it, and another one is to be found. */
  | 'meetingMissed'
  /** Its doctor can't come, and nobody has taken it over yet. */
  | 'doctorMissing'
  /** Paid, but the provider has opened no room. */
  | 'meetingNotCreated'
  | 'meetingNotStarted'
  | 'canJoin'
  | 'meetingExpired';

/** How far a booked video meeting has come; undefined for any other question. */
export function videoMeetingStatus(question: Question, now: Date): VideoMeetingStatus | undefined {
  const { isVideoMeeting, videoMeetingDetails } = question;
  const { interval, url, dailyCoRoomName } = videoMeetingDetails ?? {};
  if (!isVideoMeeting || !interval) return undefined;
  const call = callOf(question, now);
  if (!call) return isClosed(question) ? 'meetingCancelled' : 'questionNotPaid';
  const { stage, doctorIds } = call;
  if (stage === 'off') return 'meetingCancelled';
  if (stage === 'missed') return 'meetingMissed';
  if (!url || !dailyCoRoomName) return 'meetingNotCreated';
  if (stage !== 'agreed') return 'meetingExpired';
  if (!doctorIds.length) return 'doctorMissing';
  return interval.startingTime < now && now < interval.endingTime ? 'canJoin' : 'meetingNotStarted';
}
