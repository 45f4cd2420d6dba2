/** Time zones go by their IANA names, such as "America/New_York". */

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

/** "DD.MM.YYYY": an expiry is a day, the same one wherever it is read. It lies in the moment's day at home. */
export const homeDay = (time: Date): string => readClock(time, HOME_ZONE).date;

/** The moment with which a day begins at home, if there is such a day. */
export function homeMidnight(day: number, month: number, year: number): Date | undefined {
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  const date = `${twoDigits(day)}.${twoDigits(month)}.${year}`;
  const moment = momentOf({ date, hour: '00', minute: '00' }, HOME_ZONE);
  return !Number.isNaN(moment.getTime()) && homeDay(moment) === date ? moment : undefined;
}

/** The last moment of a day at home, which is named as `homeDay` does. */
export const endOfHomeDay = (date: string): Date =>
  new Date(momentOf({ date, hour: '24', minute: '00' }, HOME_ZONE).getTime() - 1);
