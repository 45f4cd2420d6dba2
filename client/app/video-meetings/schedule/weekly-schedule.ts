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
import { isPermanentlyRefused, retryUntilAnswered } from '@app/data/connection-errors';
import { trackSave } from '@app/data/exactly-once';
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
  /** True while changes are unsaved after an error. Refused changes are undone instead. */
  readonly hasSaveFailed = signal(false);
  private saves = 0;
  private attempts = 0;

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
      if (this.wouldLoseChanges()) event.preventDefault();
    };
    addEventListener('beforeunload', askFirst);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', sendAtOnce);
      // Keep the warning about unsaved changes until saving has ended.
      void this.save().finally(() => removeEventListener('beforeunload', askFirst));
    });
  }

  /** Returns true if leaving the page would lose changes. */
  wouldLoseChanges(): boolean {
    const isOffline = this.connection.status() !== 'connected';
    return this.unsavedDays().size > 0 && (isOffline || this.hasSaveFailed() || this.wrongWeeks().size > 0);
  }

  discardChanges(): void {
    this.unsavedDays.set(new Map());
    this.hasSaveFailed.set(false);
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
    void this.save(SAVE_DELAY_MS);
  }

  private async readAgain(): Promise<void> {
    const { saves } = this;
    // After a reconnect, this call waits until the doctor is logged in again.
    const stored = await this.connection.callWithLatestRecords(
      'getDoctorVideoMeetingsSchedule',
      ...this.range,
    );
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

  /** Saves the changes after `delay` milliseconds, unless a later call replaces this one. Never rejects. */
  save(delay = 0): Promise<void> {
    const saved = this.attemptSave(delay);
    trackSave(saved);
    return saved;
  }

  private async attemptSave(delay: number): Promise<void> {
    const attempt = ++this.attempts;
    const isLatest = () => attempt === this.attempts;
    await new Promise((resolve) => setTimeout(resolve, delay));
    const changes = this.unsavedDays();
    if (!changes.size || !isLatest()) return;
    try {
      await retryUntilAnswered(() => this.readAgain());
      if (isLatest()) await this.send();
    } catch (error) {
      const isPermanent = isPermanentlyRefused(error);
      // The later attempt also saves these changes.
      if (!isPermanent && !isLatest()) return;
      // A refused change would also prevent later changes from being saved.
      if (isPermanent) this.forget(changes);
      this.hasSaveFailed.set(!isPermanent);
      this.showError(isPermanent ? (error as Error) : undefined);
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
    this.hasSaveFailed.set(false);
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
