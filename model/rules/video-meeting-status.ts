import type { Question } from '../records/question';
import { paymentIsSuccessful } from './payments';

export type VideoMeetingStatus =
  | 'questionNotPaid'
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
  if (!paymentIsSuccessful(question)) return 'questionNotPaid';
  if (!url || !dailyCoRoomName) return 'meetingNotCreated';
  if (now > interval.endingTime) return 'meetingExpired';
  return interval.startingTime < now && now < interval.endingTime ? 'canJoin' : 'meetingNotStarted';
}
