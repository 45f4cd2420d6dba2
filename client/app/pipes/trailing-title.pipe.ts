import { Pipe, PipeTransform } from '@angular/core';
import { filterOutDiacritics } from '@model/rules/diacritics';

/** The text as the last segment of an address. */
@Pipe({ name: 'trailingTitle' })
export class TrailingTitlePipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return filterOutDiacritics(text)
      .replace(/\s+/g, '-')
      .toLowerCase()
      .replace(/[?,.]/g, '')
      .replace(/-$/, '');
  }
}
