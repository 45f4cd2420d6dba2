import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { currentTime, liveTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { ConsultationDate } from '@model/records/video-meeting';
import {
  consultationDateIn,
  consultationMoment,
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
  MAX_CONSULTATION_DATES,
} from '@model/rules/consultation-dates';
import { deviceZone, HOME_ZONE } from '@model/rules/time-zones';
import { merge, switchMap } from 'rxjs';

const part = (value: string | null = null) => new FormControl(value, Validators.required);

/** Day, hour and minute are chosen. */
export const isWhole = (time: { [Part in keyof ConsultationDate]?: unknown }): time is ConsultationDate =>
  !!time.date && !!time.hour && !!time.minute;

/** One proposed time of a consultation, by the reader's own clocks. */
function timeRow(time: Partial<ConsultationDate> = {}) {
  const row = new FormGroup({
    date: part(time.date),
    hour: part(time.hour),
    minute: part(time.minute),
    isFromPatient: new FormControl(!!time.isFromPatient, { nonNullable: true }),
  });
  // Nobody can come to a time that has passed, or can't be read as one.
  const { date, hour, minute } = row.controls;
  date.addValidators(() => {
    const value = row.getRawValue();
    return isWhole(value) && !(consultationMoment(value, deviceZone()) > currentTime())
      ? { passed: true }
      : null;
  });
  merge(hour.valueChanges, minute.valueChanges).subscribe(() => date.updateValueAndValidity());
  date.updateValueAndValidity();
  return row;
}

export type TimeRow = ReturnType<typeof timeRow>;

/** Sees which of them have passed since they were chosen. */
export const lookForPassed = (times: FormArray<TimeRow>): void =>
  times.controls.forEach(({ controls }) => controls.date.updateValueAndValidity());

/** The times that were written earlier, without those that have passed since. */
export function restoredTimes(times: readonly Partial<ConsultationDate>[]): TimeRow[] {
  const days = getNextWeek(currentTime());
  return times.map(timeRow).filter((row) => {
    const time = row.getRawValue();
    return isWhole(time) ? row.controls.date.valid : !time.date || days.includes(time.date);
  });
}

/** Between records, which go by the clocks of Romania, and the reader's own. */
export const toDeviceZone = <Time extends ConsultationDate>(time: Time): Time =>
  consultationDateIn(deviceZone(), time);
export const toHomeZone = <Time extends ConsultationDate>(time: Time): Time =>
  consultationDateIn(HOME_ZONE, time, deviceZone());

/** Where a patient or a doctor proposes when a remote consultation could take place. */
@Component({
  selector: 'proposed-times',
  templateUrl: './proposed-times.html',
  styleUrl: './proposed-times.css',
  imports: [FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProposedTimes {
  private readonly analytics = inject(AnalyticsService);

  readonly times = input.required<FormArray<TimeRow>>();
  /** What is said when there is none, already translated. */
  readonly missing = input.required<string>();
  /** A new row says at once that it is to be filled in. */
  readonly marksNew = input(false, { transform: booleanAttribute });

  private readonly event = toSignal(toObservable(this.times).pipe(switchMap((times) => times.events)));
  protected readonly lacksTimes = computed(() => {
    this.event();
    return !this.times().length && this.times().touched;
  });

  /** The fields are too narrow for words of their own. */
  protected lacksPart({ controls }: TimeRow): boolean {
    this.event();
    return Object.values(controls).some((part) => part.touched && part.hasError('required'));
  }

  private readonly now = liveTime();
  /** The parts of a time, in the order in which they are chosen. */
  protected readonly parts = computed(
    () =>
      [
        { name: 'date', label: 'dată', options: getNextWeek(this.now()) },
        { name: 'hour', label: 'oră', options: getAvailableHours() },
        { name: 'minute', label: 'minut', options: getAvailableMinutes() },
      ] as const,
  );
  protected readonly maxDates = MAX_CONSULTATION_DATES;

  protected addConsultationDate(): void {
    const times = this.times();
    const row = timeRow();
    if (this.marksNew()) row.markAllAsTouched();
    times.push(row);
    this.analytics.log('AddConsultationDate', analyticsAction`{ item: ${times.length} }`);
  }

  protected removeConsultationDate(index: number): void {
    const times = this.times();
    times.removeAt(index);
    times.markAsTouched();
    this.analytics.log(
      'RemoveConsultationDate',
      analyticsAction`{ item: ${index + 1}, newSize: ${times.length} }`,
    );
  }
}
