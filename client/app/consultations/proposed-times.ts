import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { currentTime, movingTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { IconButton } from '@app/kit/icon-button';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import type { ConsultationDate } from '@model/records/video-meeting';
import {
  consultationDateIn,
  consultationMoment,
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
  MAX_CONSULTATION_DATES,
} from '@model/rules/consultation-dates';
import { deviceZone } from '@model/rules/time-zones';
import { merge, switchMap } from 'rxjs';

const part = (value: string | null = null) => new FormControl(value, Validators.required);

/** Day, hour and minute are chosen. */
export const isWhole = (time: { [Part in keyof ConsultationDate]?: unknown }): time is ConsultationDate =>
  !!time.date && !!time.hour && !!time.minute;

/** One proposed time of a consultation, in the reader's own time zone whatever it was written in. */
export function timeRow(time: Partial<ConsultationDate> = {}) {
  const timezone = deviceZone();
  const own = isWhole(time) ? consultationDateIn(timezone, time) : time;
  const row = new FormGroup({
    date: part(own.date),
    hour: part(own.hour),
    minute: part(own.minute),
    timezone: new FormControl(timezone, { nonNullable: true }),
    isFromPatient: new FormControl(!!time.isFromPatient, { nonNullable: true }),
  });
  // Nobody can come to a time that has passed.
  const { date, hour, minute } = row.controls;
  date.addValidators(() => {
    const value = row.getRawValue();
    return isWhole(value) && consultationMoment(value) <= currentTime() ? { passed: true } : null;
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

/** Where a patient or a doctor proposes when a remote consultation could take place. */
@Component({
  selector: 'proposed-times',
  templateUrl: './proposed-times.html',
  styleUrl: './proposed-times.css',
  imports: [IconButton, FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProposedTimes {
  private readonly analytics = inject(AnalyticsService);

  readonly times = input.required<FormArray<TimeRow>>();
  /** What is said when there is none, already translated. */
  readonly missing = input.required<string>();

  /** The moments that have been promised to somebody else. */
  readonly taken = input<ReadonlySet<number>>(new Set());

  private readonly event = toSignal(toObservable(this.times).pipe(switchMap((times) => times.events)));
  protected readonly lacksTimes = computed(() => {
    this.event();
    return !this.times().length && this.times().touched;
  });

  private readonly now = movingTime();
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

  protected isTaken(row: TimeRow): boolean {
    const time = row.getRawValue();
    return isWhole(time) && this.taken().has(consultationMoment(time).getTime());
  }

  protected addConsultationDate(): void {
    const times = this.times();
    times.push(timeRow());
    this.analytics.log('AddConsultationDate', told`{ item: ${times.length} }`);
  }

  protected removeConsultationDate(index: number): void {
    const times = this.times();
    times.removeAt(index);
    times.markAsTouched();
    this.analytics.log('RemoveConsultationDate', told`{ item: ${index + 1}, newSize: ${times.length} }`);
  }
}
