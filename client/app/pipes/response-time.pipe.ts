import { Pipe, PipeTransform } from '@angular/core';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';

/** The time within which a doctor with this mean response time, in milliseconds, answers. */
@Pipe({ name: 'responseTime' })
export class ResponseTimePipe implements PipeTransform {
  transform(meanResponseTime: number | null | undefined): string {
    return calculateResponseTimeEstimate(meanResponseTime).human;
  }
}
