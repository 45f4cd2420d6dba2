import { Pipe, PipeTransform } from '@angular/core';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';

/** Converts a doctor's mean response time in milliseconds to an estimate such as "<2 ore". */
@Pipe({ name: 'responseTime' })
export class ResponseTimePipe implements PipeTransform {
  transform(meanResponseTime: number | null | undefined): string {
    return calculateResponseTimeEstimate(meanResponseTime).human;
  }
}
