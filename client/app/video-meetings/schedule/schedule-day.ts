/*
 * Displays one day of the schedule and turns clicks and chosen times into a changed copy of that
 * day. The row keeps no edits of its own: each handler emits a whole `ScheduleDay`, and the new
 * state appears once the parent passes it back through `day`. Time windows are recognized by
 * object identity, so handlers need the very objects that `windows` exposes.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { IconButton } from '@app/kit/icon-button';
import type { TimeSlotInterval } from '@model/records/video-meeting';
import { clockTime, dayKey } from '@model/rules/time-zones';
import { recordedDay } from '@model/rules/video-meeting-slots';
import {
  nextWindow,
  quartersOf,
  ScheduleDay,
  windowProblem,
  withBoundAt,
} from '@model/rules/weekly-schedule';

/**
 * The names are also the keys of a time window, and `setTime` accepts only these two.
 */
const bounds = [
  { name: 'startingTime', label: 'De la' },
  { name: 'endingTime', label: 'Până la' },
] as const;
/**
 * The keys must match the results of `windowProblem`, which select the message.
 */
const problems = {
  'ends before it starts': 'Alege un interval de timp final mai mare decat cel de inceput.',
  overlaps: 'Intervalul de timp se suprapune cu alt interval.',
};

/** Formats a day as "Lun., 5 ian." */
function nameOf(day: Date): string {
  const name = day.toLocaleDateString('ro-RO', {
    ...{ weekday: 'short', day: 'numeric', month: 'short' },
    timeZone: 'UTC',
  });
  // Romanian weekday names are lower case, so raise the first letter.
  return name[0]!.toUpperCase() + name.slice(1);
}

@Component({
  selector: 'schedule-day',
  templateUrl: './schedule-day.html',
  styleUrl: './schedule-day.css',
  imports: [IconButton, KvDropdownDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleDayRow {
  readonly day = input.required<ScheduleDay>();
  readonly isEditable = input.required<boolean>();
  readonly changed = output<ScheduleDay>();

  protected readonly bounds = bounds;
  protected readonly clockTime = clockTime;
  protected readonly id = computed(() => `day-${this.day().date.getTime()}`);
  protected readonly name = computed(() => nameOf(this.day().date));
  private readonly now = liveTime();
  /** The time from today to the displayed day, in milliseconds. Negative for past days. */
  protected readonly ahead = computed(
    () => this.day().date.getTime() - recordedDay(dayKey(this.now())).getTime(),
  );
  protected readonly possibleTimes = computed(() => quartersOf(this.day().date));
  protected readonly windows = computed(() => {
    const { intervals } = this.day();
    // Each window is checked against the full list, so an overlap can be reported at both windows
    // involved.
    return intervals.map((interval) => {
      const problem = windowProblem(interval, intervals);
      return { interval, problem: problem && problems[problem], otherDays: this.otherDays(interval) };
    });
  });

  /** Returns the dates of the time window's start and end, unless both are on the displayed day. */
  private otherDays({ startingTime, endingTime }: TimeSlotInterval): string | undefined {
    // A window on the row of 5 January that ends on 6 January gives both dates, the start first.
    const days = [startingTime, endingTime].map((time) => recordedDay(dayKey(time)));
    if (days.every((day) => day.getTime() === this.day().date.getTime())) return undefined;
    return days.map(nameOf).join(' – ');
  }

  /** Switches the day's availability. An available day needs at least one time window. */
  protected toggle(): void {
    const { available, intervals } = this.day();
    // Unticking keeps the windows, so ticking the day again brings the same hours back.
    if (!available && !intervals.length) this.addNewInterval();
    else this.changed.emit({ ...this.day(), available: !available });
  }

  protected addNewInterval(): void {
    const day = this.day();
    this.changed.emit({ ...day, available: true, intervals: [...day.intervals, nextWindow(day)] });
  }

  protected removeInterval(interval: TimeSlotInterval): void {
    const intervals = this.day().intervals.filter((other) => other !== interval);
    // Removing the last window also makes the day unavailable, which keeps the rule that an
    // available day has a window.
    this.changed.emit({ ...this.day(), intervals, available: intervals.length > 0 });
  }

  protected setTime(interval: TimeSlotInterval, bound: (typeof bounds)[number]['name'], text: string): void {
    // The text "09:30" becomes the numbers 9 and 30.
    const [hours, minutes] = text.split(':').map(Number);
    const moved = withBoundAt(interval, bound, hours!, minutes!);
    // Replace only the edited window and keep its position, so the rows don't change places while
    // the doctor edits.
    const intervals = this.day().intervals.map((other) => (other === interval ? moved : other));
    this.changed.emit({ ...this.day(), intervals });
  }
}
