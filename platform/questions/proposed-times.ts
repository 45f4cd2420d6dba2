import type { ConsultationDate } from '../../model/records/video-meeting';
import { consultationMoment, MAX_CONSULTATION_DATES } from '../../model/rules/consultation-dates';
import { isTimeZone } from '../../model/rules/time-zones';
import type { Backend } from '../backend';
import { filledText, bool, list, optional, record, refused, text } from '../ddp/shapes';

export function timeZone(value: unknown): string {
  const name = text(100)(value);
  if (!isTimeZone(name)) throw refused();
  return name;
}

const time = { date: filledText(20), hour: filledText(2), minute: filledText(2) };

export const requestedTimes = list(record(time), MAX_CONSULTATION_DATES);
/** Accepts the times that a doctor proposes. `isFromPatient` marks a time that the patient had suggested. */
export const proposedTimes = list(record({ ...time, isFromPatient: optional(bool) }), MAX_CONSULTATION_DATES);

/** Returns these times, or throws if any of them has passed. */
export function timesAhead<Time extends ConsultationDate>({ now }: Backend, times: Time[]): Time[] {
  if (!times.every((time) => consultationMoment(time) > now())) throw refused();
  return times;
}
