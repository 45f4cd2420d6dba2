import { PlatformError } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import type { AvailableIntervals, VideoMeetingDetails } from '../../model/records/video-meeting';
import { paymentIsSuccessful } from '../../model/rules/payments';
import {
  generateMeetingDetails,
  generateTimeSlots,
  SlotSituation,
  timeSlotIsAvailable,
} from '../../model/rules/video-meeting-slots';
import type { Backend } from '../backend';
import { notAllowed } from '../ddp/handlers';
import { linkTo, notifyUser } from '../notifications/notify';
import { scheduleMeetingReminders } from '../scheduled-events/schedule';

const situationOf = (backend: Backend, doctorId: string): SlotSituation => ({
  now: backend.now(),
  schedule: backend.videoMeetingsSchedules.get(doctorId)?.schedule ?? [],
  questions: backend.questions.find(({ chosenDoctor }) => chosenDoctor === doctorId),
});

/** Whether the doctor's slot can be had, apart from what the question itself has booked. */
export const slotIsFree = (
  backend: Backend,
  doctorId: string,
  details: VideoMeetingDetails,
  exceptQuestionId?: string,
): boolean => timeSlotIsAvailable(situationOf(backend, doctorId), doctorId, details, exceptQuestionId);

/** Whether the question can be paid for, as far as its video meeting goes. */
export const bookedSlotIsFree = (
  backend: Backend,
  { _id, chosenDoctor, videoMeetingDetails }: Question,
): boolean => !videoMeetingDetails || slotIsFree(backend, chosenDoctor!, videoMeetingDetails, _id);

/** The doctor's slots that can still be booked, by day. */
export function freeSlots(backend: Backend, doctorId: string): AvailableIntervals {
  const situation = situationOf(backend, doctorId);
  const days = situation.schedule
    .filter(({ available }) => available)
    .map(({ date, intervals }) => {
      const free = intervals
        .flatMap(({ startingTime, endingTime }) => generateTimeSlots(startingTime, endingTime))
        .filter((interval) => timeSlotIsAvailable(situation, doctorId, { date, interval }));
      return [date.toISOString().slice(0, 10), free] as const;
    });
  return Object.fromEntries(days.filter(([, free]) => free.length).sort());
}

/** The slot that a question asks for, if the doctor has it free. */
export function freeSlot(
  backend: Backend,
  doctorId: string,
  details: VideoMeetingDetails | undefined,
): VideoMeetingDetails {
  const start = details?.interval?.startingTime.getTime();
  const slots = Object.values(freeSlots(backend, doctorId)).flatMap((day) => day ?? []);
  const interval = slots.find(({ startingTime }) => startingTime.getTime() === start);
  if (!details || !interval) throw new PlatformError('Interval already booked');
  return { date: details.date, interval };
}

/** For messages, which can't know their reader's time zone. */
export function meetingInRomania(question: Question): string | undefined {
  const { dateStr, intervalStr } = generateMeetingDetails(question) ?? {};
  return dateStr && `${dateStr}, ${intervalStr} (ora României)`;
}

/** Moves a video meeting to a free slot of this doctor's, and tells both sides once the meeting is settled. */
export function moveMeeting(
  backend: Backend,
  question: Question,
  doctorId: string,
  details: VideoMeetingDetails,
): void {
  if (!question.isVideoMeeting) throw notAllowed();
  const slot = freeSlot(backend, doctorId, details);
  const moved = backend.questions.update(question._id, {
    chosenDoctor: doctorId,
    videoMeetingDetails: { ...question.videoMeetingDetails, ...slot },
  })!;
  if (!paymentIsSuccessful(moved)) return;
  scheduleMeetingReminders(backend, moved);
  const text = `Consultația video „${moved.title}” a fost mutată: ${meetingInRomania(moved)}.`;
  for (const userId of [moved.owner, doctorId]) {
    notifyUser(backend, userId, { text, ...linkTo(moved._id) }, 'account');
  }
}
