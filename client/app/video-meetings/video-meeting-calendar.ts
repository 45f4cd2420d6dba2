import { DatePipe } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  CUSTOM_ELEMENTS_SCHEMA,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Loader } from '@app/kit/loader';
import { answerOf } from '@app/data/answer-of';
import { AvailableVideoMeetingsIntervalsService } from '@app/services/available-video-meetings-intervals.service';
import type { TimeSlotInterval, VideoMeetingDetails } from '@model/records/video-meeting';
import { formatDate } from '@model/rules/video-meeting-slots';
// The elements `calendar-date` and `calendar-month`.
import 'cally';

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "2026-03-10", in the device's time zone. */
const keyOf = (date: Date): string =>
  `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;

/** The day's one form: 00:00 UTC. */
const dayOf = (key: string): Date => new Date(`${key}T00:00Z`);

/** A month's days, with a dot under those on which the doctor has time, and the free slots of the chosen day. */
@Component({
  selector: 'video-meeting-calendar',
  templateUrl: './video-meeting-calendar.html',
  styleUrl: './video-meeting-calendar.css',
  imports: [DatePipe, TranslatePipe, Loader],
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

  protected readonly answer = answerOf('getDoctorAvailableIntervals', () => [this.doctorId()]);
  /** What the doctor's page has read shows at once; others may have booked since. */
  protected readonly availableIntervals = computed(
    () => this.answer.value() ?? this.slotsAtHand.getIntervals(this.doctorId()),
  );
  protected readonly today = keyOf(new Date());
  private readonly pickedDay = linkedSignal(() => this.chosen()?.date.toISOString().slice(0, 10));
  /** The first day on offer, until the patient picks another. */
  protected readonly selectedDay = computed(() => {
    const days = this.availableIntervals();
    return this.pickedDay() ?? (days && (Object.keys(days)[0] ?? this.today));
  });
  protected readonly selectedInterval = linkedSignal(() => this.chosen()?.interval ?? null);
  protected readonly slots = computed(() => this.availableIntervals()?.[this.selectedDay() ?? ''] ?? []);
  protected readonly intervalAlreadyBooked = signal(false);

  protected readonly locale = computed(() => (this.translate.isDefaultLang ? 'ro-RO' : 'en-GB'));
  protected readonly dayName = computed(() =>
    formatDate(new Date(`${this.selectedDay()}T00:00`), this.locale()),
  );
  /** The day that has the calendar's focus, which is in the month shown. */
  private readonly focusedDay = signal<Date | undefined>(undefined);
  protected readonly monthName = computed(() =>
    (this.focusedDay() ?? dayOf(this.selectedDay() ?? this.today)).toLocaleDateString(this.locale(), {
      month: 'long',
      year: 'numeric',
      timeZone: 'UTC',
    }),
  );
  /** The calendar draws its days anew with each new function. */
  protected readonly dayParts = computed(() => {
    const days = this.availableIntervals();
    return (date: Date) => (days?.[date.toISOString().slice(0, 10)]?.length ? 'has-dot' : '');
  });

  /** The server has refused the chosen slot: somebody else was faster. */
  setIntervalAlreadyBooked(): void {
    this.intervalAlreadyBooked.set(true);
    this.selectedInterval.set(null);
    void this.answer.ask();
  }

  protected selectDay(event: Event): void {
    this.pickedDay.set((event.target as HTMLInputElement).value);
    this.select(null);
  }

  protected showMonthOf(event: Event): void {
    this.focusedDay.set((event as CustomEvent<Date>).detail);
  }

  protected select(interval: TimeSlotInterval | null): void {
    this.intervalAlreadyBooked.set(false);
    this.selectedInterval.set(interval);
    this.selectedIntervalEvent.emit({ date: dayOf(this.selectedDay()!), interval });
  }

  protected isSelected({ startingTime }: TimeSlotInterval): boolean {
    return startingTime.getTime() === this.selectedInterval()?.startingTime.getTime();
  }
}
