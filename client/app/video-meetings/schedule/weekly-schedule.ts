import { computed, DestroyRef, inject, Injectable, linkedSignal, untracked } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { retryUntilAnswered } from '@app/data/connection-errors';
import { Toasts } from '@app/kit/toast/toasts';
import { errorToast } from '@app/services/user-action';
import { isEqual } from '@model/ddp/ejson';
import {
  dayAfter,
  DAYS_OF_WEEK,
  daysShown,
  FIRST_EDITABLE_WEEK,
  firstDayShown,
  hasInvalidWindows,
  ScheduleDay,
  SHOWN_WEEKS,
  withImported,
} from '@model/rules/weekly-schedule';

const isSameDay = (a: ScheduleDay, b: ScheduleDay): boolean => a.date.getTime() === b.date.getTime();

/** A schedule that has rested this long, in milliseconds, is saved. */
const EDITING_PAUSE = 1000;

/**
 * The doctor's schedule, which saves itself after each change. It goes out whole: the days that were changed here as
 * they stand here, all others as the platform has them by then, since another device may have changed those.
 */
@Injectable()
export class WeeklySchedule {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly tellRefusal = errorToast('Programul nu a putut fi salvat.');

  private readonly firstDay = firstDayShown(currentTime());
  private readonly range = [this.firstDay, dayAfter(this.firstDay, SHOWN_WEEKS * DAYS_OF_WEEK)] as const;
  readonly stored = methodResource('getDoctorVideoMeetingsSchedule', () => [...this.range]);
  private readonly shown = linkedSignal<readonly ScheduleDay[] | undefined>(() => {
    const stored = this.stored.value();
    return stored && daysShown(this.firstDay, stored);
  });
  readonly days = this.shown.asReadonly();
  /** The weeks in which a wrong window keeps the whole from being saved, by their place. */
  readonly wrongWeeks = computed(
    () =>
      new Set(
        this.days()?.flatMap((day, at) => (hasInvalidWindows(day, at) ? Math.floor(at / DAYS_OF_WEEK) : [])),
      ),
  );
  /** The days changed here that the platform doesn't have yet. */
  private readonly unsaved = new Set<number>();
  private saves = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    // A page that closes can't wait for another answer.
    const sendAtOnce = () => void this.send().catch(console.warn);
    addEventListener('pagehide', sendAtOnce);
    const askFirst = (event: Event) => {
      const canBeSent = untracked(this.connection.status) === 'connected' && !untracked(this.wrongWeeks).size;
      if (this.unsaved.size && !canBeSent) event.preventDefault();
    };
    addEventListener('beforeunload', askFirst);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', sendAtOnce);
      // Without a line the changes wait for it on other screens too.
      void this.save().finally(() => removeEventListener('beforeunload', askFirst));
    });
  }

  /** Whether changes can't be saved until a wrong window is mended. */
  isHeldBack(): boolean {
    return this.unsaved.size > 0 && this.wrongWeeks().size > 0;
  }

  change(changed: ScheduleDay): void {
    this.edit(this.days()!.map((day) => (isSameDay(day, changed) ? changed : day)));
  }

  copyScheduleToWeek(sources: readonly number[], week: number): void {
    this.edit(withImported(this.days()!, sources, week));
  }

  private edit(days: readonly ScheduleDay[]): void {
    // For a page that closes before the pause is over.
    if (!this.unsaved.size) this.readAgain().catch(console.warn);
    const before = this.days()!;
    days
      .filter((day, index) => day !== before[index])
      .forEach(({ date }) => this.unsaved.add(date.getTime()));
    this.shown.set(days);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.save(), EDITING_PAUSE);
  }

  /** Takes over what another device has changed meanwhile. */
  private async readAgain(): Promise<void> {
    const { saves } = this;
    const stored = await this.connection.call('getDoctorVideoMeetingsSchedule', ...this.range);
    // What has been saved since is newer.
    if (saves !== this.saves) return;
    this.shown.update((days = []) =>
      daysShown(this.firstDay, stored, days).map((day, index) =>
        this.unsaved.has(day.date.getTime()) || isEqual(day, days[index]) ? days[index]! : day,
      ),
    );
  }

  private async save(): Promise<void> {
    if (!this.unsaved.size) return;
    try {
      await retryUntilAnswered(async () => {
        await this.readAgain();
        await this.send();
      });
    } catch (error) {
      this.tellRefusal(error as Error);
    }
  }

  private async send(): Promise<void> {
    const days = untracked(this.days);
    if (!this.unsaved.size || !days || untracked(this.wrongWeeks).size) return;
    const saved = [...this.unsaved];
    this.unsaved.clear();
    this.saves++;
    const firstEditable = FIRST_EDITABLE_WEEK * DAYS_OF_WEEK;
    // Whether a past day was offered is settled.
    const schedule = days.map(({ date, intervals, available }, index) =>
      index < firstEditable ? { date, intervals } : { date, intervals, available },
    );
    try {
      await this.connection.call('saveVideoMeetingsSchedule', { schedule });
    } catch (error) {
      saved.forEach((day) => this.unsaved.add(day));
      throw error;
    }
    this.toasts.success(
      'Programul dumneavoastră a fost salvat cu succes automat.',
      'Programul a fost salvat.',
      {
        timeOut: 3000,
      },
    );
  }
}
