import { Pipe, PipeTransform } from '@angular/core';
import type { ConsultationDate } from '@model/records/video-meeting';

/** A proposed or agreed time of a remote consultation: "05.03.2026 18:30". */
@Pipe({ name: 'consultationTime' })
export class ConsultationTimePipe implements PipeTransform {
  transform({ date, hour, minute }: ConsultationDate): string {
    return `${date} ${hour}:${minute}`;
  }
}
