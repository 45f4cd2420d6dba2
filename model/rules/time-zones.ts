/** How days and hours are written and read. Time zones go by their IANA names, such as "America/New_York". */

/** Where the platform is at home: what doesn't name its zone is read there. */
export const HOME_ZONE = 'Europe/Bucharest';

/** The reader's own. */
export const deviceZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

export function isTimeZone(name: string): boolean {
  try {
    return !!name && !!new Intl.DateTimeFormat('en', { timeZone: name });
  } catch {
    return false;
  }
}

/** "ora României", "New York time". */
export function zoneName(zone: string, romanian = true): string {
  if (zone === HOME_ZONE) return romanian ? 'ora României' : 'Romanian time';
  const city = zone.split('/').at(-1)!.replaceAll('_', ' ');
  return romanian ? `ora ${city}` : `${city} time`;
}

export interface ClockReading {
  /** "DD.MM.YYYY" */
  date: string;
  /** Two digits. */
  hour: string;
  minute: string;
}

/** What calendar and clock show at that moment in the zone. */
export function readClock(time: Date, timeZone: string): ClockReading {
  const parts = new Intl.DateTimeFormat('en-GB', {
    ...{ day: '2-digit', month: '2-digit', year: 'numeric', hour: '2-digit', minute: '2-digit' },
    ...{ hourCycle: 'h23', timeZone },
  }).formatToParts(time);
  const part = (wanted: Intl.DateTimeFormatPartTypes) => parts.find(({ type }) => type === wanted)!.value;
  return {
    date: [part('day'), part('month'), part('year')].join('.'),
    hour: part('hour'),
    minute: part('minute'),
  };
}

/** As if the zone were that of Greenwich; not a number where it isn't written as clocks read. */
function asUniversal({ date, hour, minute }: ClockReading): number {
  const [, day, month, year] = (/^(\d+)\.(\d+)\.(\d{4})$/.exec(date) ?? []).map(Number);
  return Date.UTC(year!, month! - 1, day, Number(hour), Number(minute));
}

/** The moment at which calendar and clock show this in the zone; an invalid date if they never can. */
export function momentOf(reading: ClockReading, timeZone: string): Date {
  const wanted = asUniversal(reading);
  let time = wanted;
  // The second round is for the hours around a change of the clocks.
  for (let round = 0; round < 2 && !Number.isNaN(time); round++) {
    time += wanted - asUniversal(readClock(new Date(time), timeZone));
  }
  return new Date(time);
}

export const twoDigits = (part: number): string => String(part).padStart(2, '0');

/** "09:30", by the device's clock. */
export const clockTime = (time: Date): string =>
  [time.getHours(), time.getMinutes()].map(twoDigits).join(':');

/** "09:30", in Romania unless another zone is named. */
export function formatTime(date: Date, zone = HOME_ZONE): string {
  const { hour, minute } = readClock(date, zone);
  return `${hour}:${minute}`;
}

/** "2026-03-10", by the device's calendar. */
export const dayKey = (time: Date): string =>
  [time.getFullYear(), time.getMonth() + 1, time.getDate()].map(twoDigits).join('-');

/** The same day from its other end: "10.03.2026" for "2026-03-10". */
export const turnedDay = (day: string, sign: string): string => day.split(/\D/).reverse().join(sign);

/** "Luni, 5 Februarie", by the device's calendar unless another zone is named. */
export const formatDate = (date: Date, locale = 'ro-RO', timeZone?: string): string =>
  date
    .toLocaleDateString(locale, { weekday: 'long', day: 'numeric', month: 'long', timeZone })
    .replace(/(^|\s)\p{L}/gu, (initial) => initial.toUpperCase());

/** "luni, 5 februarie, 09:30 - 10:00 (ora României)" */
export function formatDayAndHours(day: Date, hours: string, romanian = true): string {
  const date = formatDate(day, romanian ? 'ro-RO' : 'en-GB', HOME_ZONE);
  // Within a sentence Romanian has small letters.
  return `${romanian ? date.toLowerCase() : date}, ${hours} (${zoneName(HOME_ZONE, romanian)})`;
}

/** "DD.MM.YYYY": an expiry is a day, the same one wherever it is read. It lies in the moment's day at home. */
export const homeDay = (time: Date): string => readClock(time, HOME_ZONE).date;

/** The same as "YYYY-MM-DD", which a date field has and which can be compared. */
export const homeDayKey = (time: Date): string => turnedDay(homeDay(time), '-');

/** The moment with which a day begins at home, if there is such a day. */
export function homeMidnight(day: number, month: number, year: number): Date | undefined {
  const date = `${twoDigits(day)}.${twoDigits(month)}.${year}`;
  const moment = momentOf({ date, hour: '00', minute: '00' }, HOME_ZONE);
  return !Number.isNaN(moment.getTime()) && homeDay(moment) === date ? moment : undefined;
}

/** The last moment of a day at home, which is named as `homeDay` does. */
export const endOfHomeDay = (date: string): Date =>
  new Date(momentOf({ date, hour: '24', minute: '00' }, HOME_ZONE).getTime() - 1);
