import { Pipe, PipeTransform } from '@angular/core';

/** "09:30" in the device's own time zone. */
@Pipe({ name: 'clockTime' })
export class ClockTimePipe implements PipeTransform {
  transform(date: Date): string {
    return date.toLocaleTimeString('ro-RO', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  }
}
