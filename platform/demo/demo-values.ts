import { createHash } from 'node:crypto';
import { DAY, HOUR } from '../../model/tables/durations';

/** The same id at every start, so that logins and links outlive a restart. */
export const demoId = (name: string): string => createHash('sha256').update(name).digest('hex').slice(0, 17);

/** Points in time as seen from the platform's start. */
export const timesAround = (now: Date) => ({
  now,
  hoursAgo: (hours: number) => new Date(now.getTime() - hours * HOUR),
  daysAgo: (days: number) => new Date(now.getTime() - days * DAY),
  inDays: (days: number) => new Date(now.getTime() + days * DAY),
});
export type Times = ReturnType<typeof timesAround>;

/** Draws from lists and ranges; the same draws at every start. */
export class Dice {
  constructor(private state: number) {}

  /** A whole number from `least` to `most`, both included. */
  between(least: number, most: number): number {
    this.state = (this.state * 16_807) % 2_147_483_647;
    return least + (this.state % (most - least + 1));
  }

  pick<T>(list: readonly T[]): T {
    return list[this.between(0, list.length - 1)]!;
  }

  /** Some of the list, in its order. */
  some<T>(list: readonly T[], count: number): T[] {
    const left = [...list.keys()];
    while (left.length > count) left.splice(this.between(0, left.length - 1), 1);
    return left.map((index) => list[index]!);
  }
}

/** The nth doctor of a specialty. */
export const doctorId = (category: string, nth = 1): string => demoId(`${category} ${nth}`);

/** The one who signs in. */
export const cardiologist = doctorId('Cardiologie');
