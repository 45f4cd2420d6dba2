import {
  computed,
  DestroyRef,
  effect,
  inject,
  Injectable,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { currentTime, liveTime } from '@app/data/clock';
import { pageReturns } from '@app/data/page-visibility';
import { PlatformConnection } from '@app/data/platform-connection';
import { isOutcomeUnknown, retryUntilAnswered } from '@app/data/connection-errors';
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

/** Changed days by their date. */
type Changes = ReadonlyMap<number, ScheduleDay>;

const withChanges = (days: readonly ScheduleDay[] | undefined, changes: Changes) =>
  days?.map((day) => changes.get(day.date.getTime()) ?? day);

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
  private readonly savedDays = linkedSignal<readonly ScheduleDay[] | undefined>(() => {
    const stored = this.stored.value();
    return stored && daysShown(this.firstDay, stored);
  });
  /** The user's changes that the server hasn't confirmed. */
  private readonly unsavedDays = signal<Changes>(new Map());
  readonly days = computed<readonly ScheduleDay[] | undefined>(() =>
    withChanges(this.savedDays(), this.unsavedDays()),
  );
  /** The indexes of weeks with an invalid time window, which prevents saving the whole schedule. */
  readonly wrongWeeks = computed(
    () =>
      new Set(
        this.days()?.flatMap((day, at) => (hasInvalidWindows(day, at) ? Math.floor(at / DAYS_OF_WEEK) : [])),
      ),
  );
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
      if (this.unsavedDays().size && !canBeSent) event.preventDefault();
    };
    addEventListener('beforeunload', askFirst);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', sendAtOnce);
      clearTimeout(this.timer);
      // Keep the warning about unsaved changes until saving has ended.
      void this.save().finally(() => removeEventListener('beforeunload', askFirst));
    });
  }

  isHeldBack(): boolean {
    return this.unsavedDays().size > 0 && this.wrongWeeks().size > 0;
  }

  change(changed: ScheduleDay): void {
    this.edit([changed]);
  }

  copyScheduleToWeek(sources: readonly number[], week: number): void {
    const days = this.days()!;
    this.edit(withImported(days, sources, week).filter((day, index) => day !== days[index]));
  }

  private edit(changed: readonly ScheduleDay[]): void {
    // Load other devices' changes now: saving when the page closes overwrites the whole schedule.
    if (!this.unsavedDays().size) this.readAgain().catch(console.warn);
    const changes = changed.map((day) => [day.date.getTime(), day] as const);
    this.unsavedDays.update((earlier) => new Map([...earlier, ...changes]));
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.save(), SAVE_DELAY_MS);
  }

  private async readAgain(): Promise<void> {
    const { saves } = this;
    const stored = await this.connection.call('getDoctorVideoMeetingsSchedule', ...this.range);
    if (saves !== this.saves) return;
    this.savedDays.update((days = []) => {
      // The server may omit unavailable days. Forget the hours of days that were available until now, because another
      // device may have deleted them.
      const known = days.map((day, index) =>
        day.available && index >= FIRST_EDITABLE_DAY ? { ...day, intervals: [] } : day,
      );
      return daysShown(this.firstDay, stored, known).map((day, index) =>
        isEqual(day, days[index]) ? days[index]! : day,
      );
    });
  }

  private async save(): Promise<void> {
    const changes = this.unsavedDays();
    if (!changes.size) return;
    try {
      await this.readAgain();
      await this.send();
    } catch (error) {
      this.showError(error as Error);
      // The server may have stored the changes, so show them until the schedule is loaded again.
      if (isOutcomeUnknown(error)) this.savedDays.update((saved) => withChanges(saved, changes));
      this.forget(changes);
      await retryUntilAnswered(() => this.readAgain()).catch(console.warn);
    }
  }

  private async send(): Promise<void> {
    const days = this.days();
    const changes = this.unsavedDays();
    if (!changes.size || !days || this.wrongWeeks().size) return;
    // The availability of past weeks can't change.
    const schedule = days.map(({ date, intervals, available }, index) =>
      index < FIRST_EDITABLE_DAY ? { date, intervals } : { date, intervals, available },
    );
    this.saves++;
    await this.connection.call('saveVideoMeetingsSchedule', { schedule });
    this.savedDays.update((saved) => withChanges(saved, changes));
    this.forget(changes);
    this.toasts.success(
      'Programul dumneavoastră a fost salvat cu succes automat.',
      'Programul a fost salvat.',
      { timeOut: 3000 },
    );
  }

  /** Removes these changes from the unsaved days, except for days that the user has changed again. */
  private forget(changes: Changes): void {
    this.unsavedDays.update((days) => new Map([...days].filter(([date, day]) => changes.get(date) !== day)));
  }
}
