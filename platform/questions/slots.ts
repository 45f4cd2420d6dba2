import { PlatformError } from '../../model/ddp/messages';
import type { AvailableIntervals, VideoMeetingDetails } from '../../model/records/video-meeting';
import { generateTimeSlots, timeSlotIsAvailable } from '../../model/rules/video-meeting-slots';
import type { Backend } from '../backend';

/** The doctor's slots that can still be booked, by day. */
export function freeSlots(backend: Backend, doctorId: string): AvailableIntervals {
  const { schedule = [] } = backend.videoMeetingsSchedules.get(doctorId) ?? {};
  const booked = backend.questions.find(({ chosenDoctor }) => chosenDoctor === doctorId);
  const now = backend.now();
  const days = schedule
    .filter(({ available }) => available)
    .map(({ date, intervals }) => {
      const free = intervals
        .flatMap(({ startingTime, endingTime }) => generateTimeSlots(startingTime, endingTime))
        .filter(
          (interval) =>
            interval.startingTime > now && timeSlotIsAvailable(booked, doctorId, { date, interval }),
        );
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
