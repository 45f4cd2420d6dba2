import { computed, DestroyRef, effect, inject, Injectable, linkedSignal, untracked } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { currentTime, liveTime } from '@app/data/clock';
import { pageReturns } from '@app/data/page-visibility';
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

const FIRST_EDITABLE_DAY = FIRST_EDITABLE_WEEK * DAYS_OF_WEEK;
const SAVE_DELAY_MS = 1000;

/** The weekly schedule in which a doctor offers video meetings. Changes are saved automatically. */
@Injectable()
export class WeeklySchedule {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly showError = errorToast('Programul nu a putut fi salvat.');

  private readonly firstDay = firstDayShown(currentTime());
  private readonly range = [this.firstDay, dayAfter(this.firstDay, SHOWN_WEEKS * DAYS_OF_WEEK)] as const;
  readonly stored = methodResource('getDoctorVideoMeetingsSchedule', () => [...this.range]);
  private readonly shown = linkedSignal<readonly ScheduleDay[] | undefined>(() => {
    const stored = this.stored.value();
    return stored && daysShown(this.firstDay, stored);
  });
  readonly days = this.shown.asReadonly();
  /** The indexes of weeks with an invalid time window, which prevents saving the whole schedule. */
  readonly wrongWeeks = computed(
    () =>
      new Set(
        this.days()?.flatMap((day, at) => (hasInvalidWindows(day, at) ? Math.floor(at / DAYS_OF_WEEK) : [])),
      ),
  );
  /** The user's changes that the server hasn't confirmed, by date. */
  private readonly unsavedDays = new Map<number, ScheduleDay>();
  private saves = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    const now = liveTime();
    effect(() => {
      now();
      pageReturns();
      untracked(() => {
        if (this.days()) this.readAgain().catch(console.warn);
      });
    });
    // Save immediately when the page closes.
    const sendAtOnce = () => void this.send().catch(console.warn);
    addEventListener('pagehide', sendAtOnce);
    const askFirst = (event: Event) => {
      const canBeSent = this.connection.status() === 'connected' && !this.wrongWeeks().size;
      if (this.unsavedDays.size && !canBeSent) event.preventDefault();
    };
    addEventListener('beforeunload', askFirst);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', sendAtOnce);
      // Keep the warning about unsaved changes until saving has ended.
      void this.save().finally(() => removeEventListener('beforeunload', askFirst));
    });
  }

  isHeldBack(): boolean {
    return this.unsavedDays.size > 0 && this.wrongWeeks().size > 0;
  }

  change(changed: ScheduleDay): void {
    this.edit(this.days()!.map((day) => (isSameDay(day, changed) ? changed : day)));
  }

  copyScheduleToWeek(sources: readonly number[], week: number): void {
    this.edit(withImported(this.days()!, sources, week));
  }

  private edit(days: readonly ScheduleDay[]): void {
    // Load other devices' changes now: saving when the page closes overwrites the whole schedule.
    if (!this.unsavedDays.size) this.readAgain().catch(console.warn);
    const before = this.days()!;
    days
      .filter((day, index) => day !== before[index])
      .forEach((day) => this.unsavedDays.set(day.date.getTime(), day));
    this.shown.set(days);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.save(), SAVE_DELAY_MS);
  }

  private async readAgain(): Promise<void> {
    const { saves } = this;
    const stored = await this.connection.call('getDoctorVideoMeetingsSchedule', ...this.range);
    if (saves !== this.saves) return;
    this.shown.update((days = []) => {
      // The server may omit unavailable days. Forget the hours of days that were available until now, because another
      // device may have deleted them.
      const known = days.map((day, index) =>
        day.available && index >= FIRST_EDITABLE_DAY ? { ...day, intervals: [] } : day,
      );
      return daysShown(this.firstDay, stored, known).map((day, index) =>
        this.unsavedDays.has(day.date.getTime()) || isEqual(day, days[index]) ? days[index]! : day,
      );
    });
  }

  private async save(): Promise<void> {
    const changes = [...this.unsavedDays];
    if (!changes.length) return;
    try {
      await this.readAgain();
      await this.send();
    } catch (error) {
      this.showError(error as Error);
      this.forget(changes);
      await retryUntilAnswered(() => this.readAgain());
    }
  }

  private async send(): Promise<void> {
    const days = this.days();
    const changes = [...this.unsavedDays];
    if (!changes.length || !days || this.wrongWeeks().size) return;
    // The availability of past weeks can't change.
    const schedule = days.map(({ date, intervals, available }, index) =>
      index < FIRST_EDITABLE_DAY ? { date, intervals } : { date, intervals, available },
    );
    this.saves++;
    await this.connection.call('saveVideoMeetingsSchedule', { schedule });
    this.forget(changes);
    this.toasts.success(
      'Programul dumneavoastră a fost salvat cu succes automat.',
      'Programul a fost salvat.',
      { timeOut: 3000 },
    );
  }

  /** Removes these changes from the unsaved days, except for days that the user has changed again. */
  private forget(changes: readonly (readonly [number, ScheduleDay])[]): void {
    for (const [date, day] of changes) {
      if (this.unsavedDays.get(date) === day) this.unsavedDays.delete(date);
    }
  }
}
