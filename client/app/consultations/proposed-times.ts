import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { AnalyticsService } from '@app/services/analytics.service';
import type { ConsultationDate } from '@model/records/video-meeting';
import {
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
  MAX_CONSULTATION_DATES,
} from '@model/rules/consultation-dates';
import { switchMap } from 'rxjs';

const part = (value: string | null = null) => new FormControl(value, Validators.required);

/** One proposed time of a consultation. */
export const timeRow = ({ date, hour, minute, isFromPatient = false }: Partial<ConsultationDate> = {}) =>
  new FormGroup({
    date: part(date),
    hour: part(hour),
    minute: part(minute),
    isFromPatient: new FormControl(isFromPatient, { nonNullable: true }),
  });

export type TimeRow = ReturnType<typeof timeRow>;

/** The times of a draft, without the days that have passed since. */
export function restoredTimes(times: readonly Partial<ConsultationDate>[]): TimeRow[] {
  const days = getNextWeek();
  return times.filter(({ date }) => !date || days.includes(date)).map(timeRow);
}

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

  private readonly event = toSignal(toObservable(this.times).pipe(switchMap((times) => times.events)));
  protected readonly lacksTimes = computed(() => {
    this.event();
    return !this.times().length && this.times().touched;
  });

  /** The parts of a time, in the order in which they are chosen. */
  protected readonly parts = [
    { name: 'date', label: 'dată', options: getNextWeek() },
    { name: 'hour', label: 'oră', options: getAvailableHours() },
    { name: 'minute', label: 'minut', options: getAvailableMinutes() },
  ] as const;
  protected readonly maxDates = MAX_CONSULTATION_DATES;

  protected addConsultationDate(): void {
    const times = this.times();
    times.push(timeRow());
    this.analytics.log('AddConsultationDate', `{ item: ${times.length} }`);
  }

  protected removeConsultationDate(index: number): void {
    const times = this.times();
    times.removeAt(index);
    times.markAsTouched();
    this.analytics.log('RemoveConsultationDate', `{ item: ${index + 1}, newSize: ${times.length} }`);
  }
}
