/*
 * Lets the patient propose times for a consultation, each a form group with a date, an hour and a
 * minute in the device's time zone. `timeRow` builds each group with a validator on its date that
 * compares the whole time with the clock, and the functions for restoring and revalidating rely on
 * that validator. The component edits a `FormArray` owned by its parent, so added and removed rows
 * appear there directly. As forms aren't signals, the component turns the array's events into one
 * to keep its messages up to date.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
} from '@angular/core';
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

/**
 * The parts are strings, so an hour of '0' counts as present, while null and the empty string
 * don't.
 */
export const isWhole = (time: { [Part in keyof ConsultationDate]?: unknown }): time is ConsultationDate =>
  !!time.date && !!time.hour && !!time.minute;

/** Creates the form fields for a proposed time, in the device's time zone. */
function timeRow(time: Partial<ConsultationDate> = {}) {
  const row = new FormGroup({
    date: part(time.date),
    hour: part(time.hour),
    minute: part(time.minute),
    isFromPatient: new FormControl(!!time.isFromPatient, { nonNullable: true }),
  });
  const { date, hour, minute } = row.controls;
  date.addValidators(() => {
    // Read from the controls with `getRawValue()`, because `row.value` is still the old one when a
    // change of the hour or minute triggers this validator.
    const value = row.getRawValue();
    // An incomplete time passes here and is left to the `required` validators. The negated
    // comparison also rejects a time equal to now and one that compares as NaN.
    return isWhole(value) && !(consultationMoment(value, deviceZone()) > currentTime())
      ? { passed: true }
      : null;
  });
  // Angular revalidates the changed control and its parents, not its siblings. Without this,
  // choosing a later hour would leave the error on the date.
  merge(hour.valueChanges, minute.valueChanges).subscribe(() => date.updateValueAndValidity());
  // Adding a validator doesn't run it, so a restored time would otherwise keep the validity it had
  // without it.
  date.updateValueAndValidity();
  return row;
}

export type TimeRow = ReturnType<typeof timeRow>;

/** Validates the times again, because some may have passed since they were chosen. */
export const revalidateTimes = (times: FormArray<TimeRow>): void =>
  times.controls.forEach(({ controls }) => controls.date.updateValueAndValidity());

/** Creates the form fields for the saved times that haven't passed yet. */
export function restoredTimes(times: readonly Partial<ConsultationDate>[]): TimeRow[] {
  const days = getNextWeek(currentTime());
  return times.map(timeRow).filter((row) => {
    const time = row.getRawValue();
    // A complete time must still lie ahead. An incomplete one is kept if its date is missing or
    // among the days on offer, so that the patient can finish it.
    return isWhole(time) ? row.controls.date.valid : !time.date || days.includes(time.date);
  });
}

/** Converts a stored time (Romanian time) to the device's time zone. */
export const toDeviceZone = <Time extends ConsultationDate>(time: Time): Time =>
  consultationDateIn(deviceZone(), time);
/**
 * The reverse of `toDeviceZone`: 12:00 chosen on a device in London becomes 14:00 in Romania. The
 * date can change too, as 23:00 becomes 01:00 on the next day.
 */
export const toHomeZone = <Time extends ConsultationDate>(time: Time): Time =>
  consultationDateIn(HOME_ZONE, time, deviceZone());

@Component({
  selector: 'proposed-times',
  templateUrl: './proposed-times.html',
  styleUrl: './proposed-times.css',
  imports: [FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProposedTimes {
  private readonly analytics = inject(AnalyticsService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly times = input.required<FormArray<TimeRow>>();
  /** The error message if no time is proposed. */
  readonly missing = input.required<string>();
  readonly errorsAtOnce = input(false, { transform: booleanAttribute });

  /**
   * `switchMap` drops the events of the former array when the input receives another one.
   */
  private readonly event = toSignal(toObservable(this.times).pipe(switchMap((times) => times.events)));
  protected readonly lacksTimes = computed(() => {
    // The length and the touched state aren't signals, so this read is what makes the computation
    // run again.
    this.event();
    return !this.times().length && this.times().touched;
  });

  protected lacksPart({ controls }: TimeRow): boolean {
    this.event();
    return Object.values(controls).some((part) => part.touched && part.hasError('required'));
  }

  private readonly now = liveTime();
  protected readonly parts = computed(
    () =>
      [
        { name: 'date', label: 'dată', options: getNextWeek(this.now()) },
        { name: 'hour', label: 'oră', options: getAvailableHours() },
        { name: 'minute', label: 'minut', options: getAvailableMinutes() },
      ] as const,
  );
  protected readonly maxDates = MAX_CONSULTATION_DATES;

  protected addConsultationDate({ detail }: MouseEvent): void {
    const times = this.times();
    const row = timeRow();
    if (this.errorsAtOnce()) row.markAllAsTouched();
    times.push(row);
    // The new row isn't in the DOM until the next render, so the query has to wait for it. The
    // injector is passed because a click handler runs outside an injection context.
    const focusRow = () => this.element.querySelector<HTMLElement>('li:last-child select')?.focus();
    // After a click by keyboard or screen reader (`detail` is 0), focus the new row, which is above the button.
    if (!detail) afterNextRender(focusRow, { injector: this.injector });
    this.analytics.log('AddConsultationDate', analyticsAction`{ item: ${times.length} }`);
  }

  protected removeConsultationDate(index: number): void {
    const times = this.times();
    times.removeAt(index);
    // Removing the last remaining row must show the message about missing times, which needs a
    // touched array.
    times.markAsTouched();
    this.analytics.log(
      'RemoveConsultationDate',
      analyticsAction`{ item: ${index + 1}, newSize: ${times.length} }`,
    );
  }
}
