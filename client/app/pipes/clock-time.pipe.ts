import { Pipe, PipeTransform } from '@angular/core';
import { clockTime } from '@model/rules/time-zones';

/** Formats a time as "09:30", in the device's time zone. */
@Pipe({ name: 'clockTime' })
export class ClockTimePipe implements PipeTransform {
  transform = clockTime;
}
