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
import { FreeSlot, recordedDay, slotsByOwnDay } from '@model/rules/video-meeting-slots';
// The elements `calendar-date` and `calendar-month`.
import 'cally';

/** A month's days, with a dot under those on which the doctor has time, and the free slots of the chosen day. */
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
  private readonly slotsAtHand = inject(AvailableVideoMeetingsIntervalsService);

  readonly doctorId = input.required<string>();
  /** What was chosen before, to come back to. */
  readonly chosen = input<VideoMeetingDetails | null>();
  /** Each choice; that of another day has no interval, since the earlier slot no longer holds. */
  readonly selectedIntervalEvent = output<VideoMeetingDetails>();

  protected readonly answer = methodResource('getDoctorAvailableIntervals', () => [this.doctorId()]);
  private readonly now = liveTime();
  protected readonly today = computed(() => dayKey(this.now()));
  /** What the doctor's page has read shows at once; others may have booked since. */
  private readonly atHand = computed(() => this.slotsAtHand.takeIntervals(this.doctorId()));
  /** By the reader's own days. */
  protected readonly freeSlots = computed(() => {
    const free = this.answer.value() ?? this.atHand();
    return free && slotsByOwnDay(free, this.now());
  });
  private readonly pickedDay = linkedSignal(() => {
    const { interval, date } = this.chosen() ?? {};
    return interval ? dayKey(interval.startingTime) : date?.toISOString().slice(0, 10);
  });
  /** The first day on offer, until the patient picks another. */
  protected readonly selectedDay = computed(() => {
    const days = this.freeSlots();
    return this.pickedDay() ?? (days && ([...days.keys()][0] ?? this.today()));
  });
  protected readonly selectedInterval = linkedSignal(() => this.chosen()?.interval ?? null);
  protected readonly slots = computed(() => this.freeSlots()?.get(this.selectedDay() ?? '') ?? []);
  protected readonly intervalAlreadyBooked = signal(false);
  private readonly month =
    viewChild.required<ElementRef<HTMLElement & { readonly updated: Promise<unknown> }>>('month');

  /** In Moldova, Romanian days are shortened without a full stop: "Lun", "Mar". */
  protected readonly locale = computed(() => (this.translate.isDefaultLang ? 'ro-MD' : 'en-GB'));
  protected readonly dayName = computed(() =>
    formatDate(new Date(`${this.selectedDay()}T00:00`), this.locale()),
  );
  /** The day that has the calendar's focus, which is in the month shown. */
  private readonly focusedDay = signal<Date | undefined>(undefined);
  protected readonly monthName = computed(() =>
    (this.focusedDay() ?? recordedDay(this.selectedDay() ?? this.today())).toLocaleDateString(this.locale(), {
      month: 'long',
      year: 'numeric',
      timeZone: 'UTC',
    }),
  );
  /** The calendar draws its days anew with each new function. */
  protected readonly dayParts = computed(() => {
    const days = this.freeSlots();
    return (date: Date) => (days?.has(date.toISOString().slice(0, 10)) ? 'has-dot' : '');
  });

  constructor() {
    // What was at hand first, or chosen a while ago, may be somebody else's by now.
    effect(() => {
      if (!this.answer.value() || !this.selectedInterval()) return;
      const slots = [...this.freeSlots()!.values()].flat();
      if (!slots.some((slot) => this.isSelected(slot))) untracked(() => this.loseChoice());
    });
    // The dots tell nothing to those who listen. The calendar draws its days by itself, with each month anew.
    const days = new MutationObserver(() => this.describeDays());
    const destroyRef = inject(DestroyRef);
    afterNextRender(async () => {
      const month = this.month().nativeElement;
      // Where it comes into the page later, as in a dialog, there are no days before.
      await month.updated;
      if (destroyRef.destroyed) return;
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
      day.setAttribute('aria-description', isFree ? this.translate.instant('Are intervale libere') : '');
    }
  }

  /** The server has refused the chosen slot: somebody else was faster. */
  setIntervalAlreadyBooked(): void {
    this.intervalAlreadyBooked.set(true);
    this.selectedInterval.set(null);
    void this.answer.reload();
  }

  private loseChoice(): void {
    this.select({ date: recordedDay(this.selectedDay()!), interval: null });
    this.intervalAlreadyBooked.set(true);
  }

  protected selectDay(event: Event): void {
    const day = (event.target as HTMLInputElement).value;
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
    return interval.startingTime.getTime() === this.selectedInterval()?.startingTime.getTime();
  }
}
