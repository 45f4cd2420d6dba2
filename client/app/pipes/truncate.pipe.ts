/*
 * Shortens a text that exceeds the limit. The ellipsis comes on top of the limit: "consultation"
 * becomes "consult...", ten characters long.
 */
import { Pipe, PipeTransform } from '@angular/core';

@Pipe({ name: 'truncate' })
export class TruncatePipe implements PipeTransform {
  transform<Text extends string | null | undefined>(
    text: Text,
    limit = 7,
    wholeWords = false,
    ellipsis = '...',
  ): Text | string {
    if (!text || text.length <= limit) return text;
    const start = text.slice(0, limit);
    const lastBlank = wholeWords ? start.lastIndexOf(' ') : -1;
    // Without a blank after the first character, the cut falls inside the word.
    return (lastBlank > 0 ? start.slice(0, lastBlank) : start) + ellipsis;
  }
}
