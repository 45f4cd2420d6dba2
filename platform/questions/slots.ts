import { PlatformError } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import type { AvailableIntervals, VideoMeetingDetails } from '../../model/records/video-meeting';
import { callAhead, TimedCall } from '../../model/rules/calls';
import { generateTimeSlots, SlotSituation, timeSlotIsAvailable } from '../../model/rules/video-meeting-slots';
import type { Backend } from '../backend';

export const alreadyBooked = () =>
  new PlatformError('Interval already booked', 'Doctorul are deja o consultație la această oră.');

/** Returns agreed phone and video calls that the doctor holds or could take over. */
export const callsOf = ({ questions, now }: Backend, doctorId: string): TimedCall[] =>
  questions.find().flatMap((question) => {
    const call = callAhead(question, now());
    return call?.doctorIds.includes(doctorId) ? call : [];
  });

const situationOf = (backend: Backend, doctorId: string): SlotSituation => ({
  now: backend.now(),
  schedule: backend.videoMeetingsSchedules.get(doctorId)?.schedule ?? [],
  calls: callsOf(backend, doctorId),
});

/** True if patients can book the slot. Ignores a booking by the question `exceptQuestionId`. */
export const slotIsFree = (
  backend: Backend,
  doctorId: string,
  details: VideoMeetingDetails,
  exceptQuestionId?: string,
): boolean => timeSlotIsAvailable(situationOf(backend, doctorId), details, exceptQuestionId);

export const bookedSlotIsFree = (
  backend: Backend,
  { _id, chosenDoctor, videoMeetingDetails }: Question,
): boolean => !videoMeetingDetails || slotIsFree(backend, chosenDoctor!, videoMeetingDetails, _id);

export function freeSlots(backend: Backend, doctorId: string): AvailableIntervals {
  const situation = situationOf(backend, doctorId);
  const days = situation.schedule
    .filter(({ available }) => available)
    .map(({ date, intervals }) => {
      const free = intervals
        .flatMap(({ startingTime, endingTime }) => generateTimeSlots(startingTime, endingTime))
        .filter((interval) => timeSlotIsAvailable(situation, { date, interval }));
      return [date.toISOString().slice(0, 10), free] as const;
    });
  return Object.fromEntries(days.filter(([, free]) => free.length).sort());
}

export function freeSlot(
  backend: Backend,
  doctorId: string,
  details: VideoMeetingDetails | undefined,
): VideoMeetingDetails {
  const start = details?.interval?.startingTime.getTime();
  const slots = Object.values(freeSlots(backend, doctorId)).flatMap((day) => day ?? []);
  const interval = slots.find(({ startingTime }) => startingTime.getTime() === start);
  if (!details || !interval) throw alreadyBooked();
  return { date: details.date, interval };
}
