/*
 * Translates a doctor's mean response time into the range of hours and the Romanian text shown to
 * patients, and such a text back into a mean. Both directions read the same table of bands, so a
 * changed limit affects both. The estimates for under an hour and for the slowest doctors stand
 * outside that table and need their own handling.
 */
import type { Question } from '../records/question';
import { HOUR } from '../tables/durations';
import { DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS, DEFAULT_RESPONSE_TIME_HOURS } from '../tables/limits';
import { dynamicDoctor } from '../tables/pseudo-doctors';

export interface ResponseTimeEstimate {
  minHours: number;
  maxHours: number;
  human: string;
}

/**
 * Not part of `bands`, so `responseTimeBands` doesn't list it and `meanResponseTime` returns
 * undefined for its text.
 */
const withinAnHour: ResponseTimeEstimate = { minHours: 0, maxHours: 1, human: '<1 oră' };

/** The first number is the highest mean response time, in hours, for which the estimate is displayed. */
const bands: [upTo: number, estimate: ResponseTimeEstimate][] = [
  [2, { minHours: 0, maxHours: 2, human: '<2 ore' }],
  [3, { minHours: 2, maxHours: 4, human: '2-4 ore' }],
  [5, { minHours: 3, maxHours: 6, human: '3-6 ore' }],
  [8, { minHours: 5, maxHours: 10, human: '5-10 ore' }],
  [12, { minHours: 8, maxHours: 16, human: '8-16 ore' }],
  [20, { minHours: 10, maxHours: 24, human: '10-24 ore' }],
  [24, { minHours: 12, maxHours: 36, human: '12-36 ore' }],
  [36, { minHours: 24, maxHours: 72, human: '1-3 zile' }],
  [72, { minHours: 48, maxHours: 96, human: '2-4 zile' }],
  [108, { minHours: 72, maxHours: 144, human: '3-6 zile' }],
  [168, { minHours: 120, maxHours: 240, human: '5-10 zile' }],
  [216, { minHours: 168, maxHours: 336, human: '1-2 săptămâni' }],
];
const longest: ResponseTimeEstimate = { minHours: 337, maxHours: 720, human: '>2 săptămâni' };

export const responseTimeBands = [...bands.map(([, { human }]) => human), longest.human];

/** `dynamic` is true for questions to the first available doctor. */
export function calculateResponseTimeEstimate(
  milliseconds: number | null | undefined,
  dynamic = false,
): ResponseTimeEstimate {
  const assumed = dynamic ? DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS : DEFAULT_RESPONSE_TIME_HOURS;
  // An average of 0 counts as unknown, just like null, and gets the default.
  const hours = milliseconds ? milliseconds / HOUR : assumed;
  if (dynamic && hours <= 1) return withinAnHour;
  // The first band whose limit isn't exceeded wins, so `bands` must stay in ascending order: 4
  // hours pass the limits 2 and 3 and stop at 5, which gives "3-6 ore".
  return bands.find(([upTo]) => hours <= upTo)?.[1] ?? longest;
}

/** Converts a text from `bands`, such as "<2 ore", to a mean response time in milliseconds. */
export function meanResponseTime(human: string | undefined): number | undefined {
  // The empty array leaves `upTo` undefined for a text without a band, such as ">2 săptămâni",
  // which has no upper limit to return.
  const [upTo] = bands.find(([, band]) => band.human === human) ?? [];
  return upTo && upTo * HOUR;
}

export const promisedTime = ({ advertisedResponseTime, chosenDoctor }: Question): ResponseTimeEstimate =>
  calculateResponseTimeEstimate(advertisedResponseTime?.initialDoctor, chosenDoctor === dynamicDoctor._id);
