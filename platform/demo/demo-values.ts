import { createHash } from 'node:crypto';
import { DAY, HOUR } from '../../model/tables/durations';

/** Returns the same id at every start, so that logins and links survive a restart. */
export const demoId = (name: string): string => createHash('sha256').update(name).digest('hex').slice(0, 17);

export const timesAround = (now: Date) => ({
  now,
  hoursAgo: (hours: number) => new Date(now.getTime() - hours * HOUR),
  daysAgo: (days: number) => new Date(now.getTime() - days * DAY),
  inDays: (days: number) => new Date(now.getTime() + days * DAY),
});
export type Times = ReturnType<typeof timesAround>;

/** Makes random choices that are the same at every start. */
export class Dice {
  constructor(private state: number) {}

  /** Returns a random whole number from `least` to `most`, inclusive. */
  between(least: number, most: number): number {
    this.state = (this.state * 16_807) % 2_147_483_647;
    return least + (this.state % (most - least + 1));
  }

  pick<T>(list: readonly T[]): T {
    return list[this.between(0, list.length - 1)]!;
  }

  some<T>(list: readonly T[], count: number): T[] {
    const left = [...list.keys()];
    while (left.length > count) left.splice(this.between(0, left.length - 1), 1);
    return left.map((index) => list[index]!);
  }
}

export const doctorId = (category: string, nth = 1): string => demoId(`${category} ${nth}`);

/** Id of the doctor who can sign in to the demo. */
export const cardiologist = doctorId('Cardiologie');
