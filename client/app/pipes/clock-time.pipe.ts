import { Pipe, PipeTransform } from '@angular/core';
import { clockTime } from '@model/rules/video-meeting-slots';

/** "09:30" in the device's own time zone. */
@Pipe({ name: 'clockTime' })
export class ClockTimePipe implements PipeTransform {
  transform = clockTime;
}
