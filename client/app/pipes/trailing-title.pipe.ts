import { Pipe, PipeTransform } from '@angular/core';
import { filterOutDiacritics } from '@model/rules/diacritics';

/** Converts a text for use in a URL, as "medicina-de-familie". */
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
