/** The default time zone. All time zones are IANA names. */
export const HOME_ZONE = 'Europe/Bucharest';

/** Browsers that don't know the device's time zone return an invalid name, and use UTC. */
export function deviceZone(): string {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  return isTimeZone(timeZone) ? timeZone : 'UTC';
}

export function isTimeZone(name: string): boolean {
  try {
    return !!name && !!new Intl.DateTimeFormat('en', { timeZone: name });
  } catch {
    return false;
  }
}

/** Returns text like "ora New York", or in English "New York time". */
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

function asUniversal({ date, hour, minute }: ClockReading): number {
  const [, day, month, year] = (/^(\d+)\.(\d+)\.(\d{4})$/.exec(date) ?? []).map(Number);
  return Date.UTC(year!, month! - 1, day, Number(hour), Number(minute));
}

export function momentOf(reading: ClockReading, timeZone: string): Date {
  const wanted = asUniversal(reading);
  let time = wanted;
  // The second round corrects times near a clock change.
  for (let round = 0; round < 2 && !Number.isNaN(time); round++) {
    time += wanted - asUniversal(readClock(new Date(time), timeZone));
  }
  return new Date(time);
}

export const twoDigits = (part: number): string => String(part).padStart(2, '0');

/** Returns text like "09:30", in the device's time zone. */
export const clockTime = (time: Date): string =>
  [time.getHours(), time.getMinutes()].map(twoDigits).join(':');

/** Returns text like "09:30", by default in Romanian time. */
export function formatTime(date: Date, zone = HOME_ZONE): string {
  const { hour, minute } = readClock(date, zone);
  return `${hour}:${minute}`;
}

/** Returns text like "2026-03-10", in the device's time zone. */
export const dayKey = (time: Date): string =>
  [time.getFullYear(), time.getMonth() + 1, time.getDate()].map(twoDigits).join('-');

/** Reverses the parts of a date: "2026-03-10" becomes "10.03.2026". */
export const reverseDate = (day: string, sign: string): string => day.split(/\D/).reverse().join(sign);

/** Returns text like "Luni, 5 Februarie", by default in the device's time zone. */
export const formatDate = (date: Date, locale = 'ro-RO', timeZone?: string): string =>
  date
    .toLocaleDateString(locale, { weekday: 'long', day: 'numeric', month: 'long', timeZone })
    .replace(/(^|\s)\p{L}/gu, (initial) => initial.toUpperCase());

/** Returns text like "luni, 5 februarie, 09:30 - 10:00 (ora României)". */
export function formatDayAndHours(day: Date, hours: string, romanian = true): string {
  const date = formatDate(day, romanian ? 'ro-RO' : 'en-GB', HOME_ZONE);
  return `${romanian ? date.toLowerCase() : date}, ${hours} (${zoneName(HOME_ZONE, romanian)})`;
}

/** Returns the Romanian date as "10.03.2026". */
export const homeDay = (time: Date): string => readClock(time, HOME_ZONE).date;

/** Returns the Romanian date as "2026-03-10", as needed for comparisons and date fields. */
export const homeDayKey = (time: Date): string => reverseDate(homeDay(time), '-');

/** Returns midnight in Romania at the start of the day. Undefined if the date doesn't exist. */
export function homeMidnight(day: number, month: number, year: number): Date | undefined {
  const date = `${twoDigits(day)}.${twoDigits(month)}.${year}`;
  const moment = momentOf({ date, hour: '00', minute: '00' }, HOME_ZONE);
  return !Number.isNaN(moment.getTime()) && homeDay(moment) === date ? moment : undefined;
}

/** Returns the end of a Romanian day. `date` has the format "DD.MM.YYYY". */
export const endOfHomeDay = (date: string): Date =>
  new Date(momentOf({ date, hour: '24', minute: '00' }, HOME_ZONE).getTime() - 1);
