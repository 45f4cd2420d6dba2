import type { ConsultationDate } from '../../model/records/video-meeting';
import { consultationMoment, MAX_CONSULTATION_DATES } from '../../model/rules/consultation-dates';
import { isTimeZone } from '../../model/rules/time-zones';
import type { Backend } from '../backend';
import { filledText, flag, list, optional, record, refused, text } from '../ddp/shapes';

/** A time zone by its name. */
export function timeZone(value: unknown): string {
  const name = text(100)(value);
  if (!isTimeZone(name)) throw refused();
  return name;
}

/** The times that one side proposes for a remote consultation. */
export const proposedTimes = list(
  record({
    date: filledText(20),
    hour: filledText(2),
    minute: filledText(2),
    timezone: optional(timeZone),
    /** A doctor may propose what the patient did. */
    isFromPatient: optional(flag),
  }),
  MAX_CONSULTATION_DATES,
);

/** The same times, unless one of them has passed: nobody could come then. */
export function timesAhead<Time extends ConsultationDate>({ now }: Backend, times: Time[]): Time[] {
  if (!times.every((time) => consultationMoment(time) > now())) throw refused();
  return times;
}
