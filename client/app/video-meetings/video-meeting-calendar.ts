/*
 * Shows a doctor's free times in a month calendar and emits the day or time that the user selects.
 * Free times come from the server, or from the doctor's page until the answer arrives, and are
 * grouped by local day; the dots, the selected day and its list of times derive from these groups.
 * Selections go through `select`, which updates the local state and informs the parent. When a
 * selected time is no longer free, the component falls back to the day alone and sets a flag.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  CUSTOM_ELEMENTS_SCHEMA,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Loader } from '@app/kit/loader';
import { methodResource } from '@app/data/method-resource';
import { liveTime } from '@app/data/clock';
import { ClockTimePipe } from '@app/pipes/clock-time.pipe';
import { AvailableVideoMeetingsIntervalsService } from '@app/services/available-video-meetings-intervals.service';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { dayKey, formatDate } from '@model/rules/time-zones';
import { FreeSlot, recordedDay, slotsByLocalDay } from '@model/rules/video-meeting-slots';
// Defines the elements `calendar-date` and `calendar-month`.
import 'cally';

@Component({
  selector: 'video-meeting-calendar',
  templateUrl: './video-meeting-calendar.html',
  styleUrl: './video-meeting-calendar.css',
  imports: [ClockTimePipe, Loader, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoMeetingCalendarComponent {
  private readonly translate = inject(TranslateService);
  private readonly availableIntervals = inject(AvailableVideoMeetingsIntervalsService);

  readonly doctorId = input.required<string>();
  readonly chosen = input<VideoMeetingDetails | null>();
  /** Emits the selected time. If only a day is selected, the interval is null. */
  readonly selectedIntervalEvent = output<VideoMeetingDetails>();

  protected readonly answer = methodResource('getDoctorAvailableIntervals', () => [this.doctorId()]);
  private readonly now = liveTime();
  protected readonly today = computed(() => dayKey(this.now()));
  /** Available times from the doctor's page, shown until newer ones have loaded. */
  private readonly preloadedSlots = computed(() => this.availableIntervals.takeIntervals(this.doctorId()));
  /** The times at which the doctor is free, by day, in the user's time zone. */
  protected readonly freeSlots = computed(() => {
    // An empty answer still replaces the preloaded times, because `??` falls through only for null
    // and undefined.
    const free = this.answer.value() ?? this.preloadedSlots();
    return free && slotsByLocalDay(free, this.now());
  });
  /**
   * Can be set by a click, but starts again from `chosen` whenever that input changes. A time
   * gives its local day, while a date without a time is read in UTC, in line with `recordedDay`.
   */
  private readonly pickedDay = linkedSignal(() => {
    const { interval, date } = this.chosen() ?? {};
    return interval ? dayKey(interval.startingTime) : date?.toISOString().slice(0, 10);
  });
  /**
   * Prefers the picked day, then the first day with free times, then today. Without a picked day
   * it stays undefined until free times are known.
   */
  protected readonly selectedDay = computed(() => {
    const days = this.freeSlots();
    return this.pickedDay() ?? (days && ([...days.keys()][0] ?? this.today()));
  });
  protected readonly selectedInterval = linkedSignal(() => this.chosen()?.interval ?? null);
  protected readonly slots = computed(() => this.freeSlots()?.get(this.selectedDay() ?? '') ?? []);
  protected readonly intervalAlreadyBooked = signal(false);
  private readonly month =
    viewChild.required<ElementRef<HTMLElement & { readonly updated: Promise<unknown> }>>('month');

  /** The locale `ro-MD` abbreviates weekdays without a period: "Lun", "Mar". */
  protected readonly locale = computed(() => (this.translate.isDefaultLang ? 'ro-MD' : 'en-GB'));
  protected readonly dayName = computed(() =>
    formatDate(new Date(`${this.selectedDay()}T00:00`), this.locale()),
  );
  private readonly focusedDay = signal<Date | undefined>(undefined);
  protected readonly monthName = computed(() =>
    (this.focusedDay() ?? recordedDay(this.selectedDay() ?? this.today())).toLocaleDateString(this.locale(), {
      month: 'long',
      year: 'numeric',
      timeZone: 'UTC',
    }),
  );
  /** Returns a new function after each change, which makes the calendar redraw its days. */
  protected readonly dayParts = computed(() => {
    const days = this.freeSlots();
    return (date: Date) => (days?.has(date.toISOString().slice(0, 10)) ? 'has-dot' : '');
  });

  constructor() {
    // Deselect the time when it is no longer free.
    effect(() => {
      // Only the server's answer can end a selection; preloaded times may be outdated.
      if (!this.answer.value() || !this.selectedInterval()) return;
      const slots = [...this.freeSlots()!.values()].flat();
      // Run untracked, so that the signals read while deselecting don't become triggers of this
      // effect.
      if (!slots.some((slot) => this.isSelected(slot))) untracked(() => this.loseChoice());
    });
    // Describe the calendar's dots to screen readers again after each redraw.
    const days = new MutationObserver(() => this.describeDays());
    const destroyRef = inject(DestroyRef);
    afterNextRender(async () => {
      const month = this.month().nativeElement;
      // Wait until the calendar has drawn its days.
      await month.updated;
      // The component can be destroyed during the wait, and observing after `disconnect` would
      // leave the observer running.
      if (destroyRef.destroyed) return;
      // `aria-description` must stay out of this filter: `describeDays` writes it, and observing
      // it would make each update trigger the next.
      days.observe(month.shadowRoot!, {
        subtree: true,
        childList: true,
        attributeFilter: ['part', 'aria-label'],
      });
      this.describeDays();
    });
    destroyRef.onDestroy(() => days.disconnect());
  }

  private describeDays(): void {
    for (const day of this.month().nativeElement.shadowRoot!.querySelectorAll('tbody button')) {
      const isFree = day.part.contains('has-dot');
      // Days without free times get an empty text, which clears a description left from an earlier
      // month.
      day.setAttribute('aria-description', isFree ? this.translate.instant('Are intervale libere') : '');
    }
  }

  /**
   * Call this when booking fails because the time is taken. The day stays selected while the free
   * times load again.
   */
  setIntervalAlreadyBooked(): void {
    this.loseChoice();
    void this.answer.reload();
  }

  private loseChoice(): void {
    this.select({ date: recordedDay(this.selectedDay()!), interval: null });
    // Set the flag last, because `select` clears it.
    this.intervalAlreadyBooked.set(true);
  }

  protected selectDay(event: Event): void {
    const day = (event.target as HTMLInputElement).value;
    // Changing the day drops the selected time, which belongs to the previous day.
    this.pickedDay.set(day);
    this.select({ date: recordedDay(day), interval: null });
  }

  protected showMonthOf(event: Event): void {
    this.focusedDay.set((event as CustomEvent<Date>).detail);
  }

  protected select(slot: VideoMeetingDetails): void {
    this.intervalAlreadyBooked.set(false);
    this.selectedInterval.set(slot.interval ?? null);
    this.selectedIntervalEvent.emit(slot);
  }

  protected isSelected({ interval }: FreeSlot): boolean {
    // Compares timestamps, because reloaded slots hold new `Date` objects. Without a selection the
    // right side is undefined, so no slot matches.
    return interval.startingTime.getTime() === this.selectedInterval()?.startingTime.getTime();
  }
}
