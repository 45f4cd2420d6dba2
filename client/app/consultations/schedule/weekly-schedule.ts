/*
 * Keeps a working copy of the doctor's schedule on top of the stored one and sends it to the
 * server once editing pauses. Changes replace the whole `edited` list, which `days` then prefers
 * to the stored answer. The same signal restarts the save timer, while `isSaved` tells whether the
 * latest list still has to be sent. Leaving the page or destroying the service saves at once
 * instead of waiting for the timer.
 */
import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { answerOf } from '@app/data/answer-of';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { refusalNotice } from '@app/services/user-action';
import {
  dayAfter,
  DAYS_OF_WEEK,
  daysShown,
  FIRST_EDITABLE_WEEK,
  firstDayShown,
  isInOrder,
  ScheduleDay,
  SHOWN_WEEKS,
  withImported,
} from '@model/rules/weekly-schedule';

/** A schedule that has rested this long, in milliseconds, is saved. */
const EDITING_PAUSE = 1000;

/** The doctor's schedule, which saves itself after each change. */
@Injectable()
export class WeeklySchedule {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly tellRefusal = refusalNotice();

  private readonly firstDay = firstDayShown();
  readonly stored = answerOf('getDoctorVideoMeetingsSchedule', () => [
    this.firstDay,
    dayAfter(this.firstDay, SHOWN_WEEKS * DAYS_OF_WEEK),
  ]);
  /** What the doctor has made of it. */
  private readonly edited = signal<readonly ScheduleDay[] | undefined>(undefined);
  /**
   * Undefined until the stored schedule arrives, so the editing methods must not be called before
   * then.
   */
  readonly days = computed(() => {
    const stored = this.stored.value();
    return this.edited() ?? (stored && daysShown(this.firstDay, stored));
  });
  private isSaved = true;

  constructor() {
    effect((onCleanup) => {
      if (!this.edited()) return;
      const timer = setTimeout(() => void this.save(), EDITING_PAUSE);
      // Each edit cancels the timer of the one before: edits at 0 and 600 ms lead to one save at
      // 1600 ms.
      onCleanup(() => clearTimeout(timer));
    });
    const save = () => void this.save();
    addEventListener('pagehide', save);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', save);
      save();
    });
  }

  change(changed: ScheduleDay): void {
    this.edit(this.days()!.map((day) => (day.date === changed.date ? changed : day)));
  }

  copyScheduleToWeek(sources: readonly number[], week: number): void {
    this.edit(withImported(this.days()!, sources, week));
  }

  private edit(days: readonly ScheduleDay[]): void {
    this.isSaved = false;
    this.edited.set(days);
  }

  private async save(): Promise<void> {
    const days = untracked(this.edited);
    // A list that isn't in order stays unsaved, and the next edit starts another attempt.
    if (this.isSaved || !days || !isInOrder(days)) return;
    // Set before the call, so that a `pagehide` during it doesn't send the same list twice. An
    // edit made meanwhile sets it back to false and is saved by its own timer.
    this.isSaved = true;
    const firstEditable = FIRST_EDITABLE_WEEK * DAYS_OF_WEEK;
    // Whether a past day was offered is settled.
    const schedule = days.map(({ date, intervals, available }, index) =>
      index < firstEditable ? { date, intervals } : { date, intervals, available },
    );
    try {
      await this.connection.call('saveVideoMeetingsSchedule', { schedule });
    } catch (error) {
      // No timer is started here. The list is sent again after the next edit, or when the page is
      // left.
      this.isSaved = false;
      return this.tellRefusal(error as Error);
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
