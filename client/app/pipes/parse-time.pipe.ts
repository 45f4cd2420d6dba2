import { Pipe, PipeTransform } from '@angular/core';

/** Formats a duration in milliseconds as HTML: "<b>2 ore</b> și <b>6 minute</b>". */
@Pipe({ name: 'parseTime' })
export class ParseTimePipe implements PipeTransform {
  transform(duration: number): string {
    const minutes = Math.round(duration / 60_000);
    return `<b>${Math.floor(minutes / 60)} ore</b> și <b>${minutes % 60} minute</b>`;
  }
}
