import { Pipe, PipeTransform } from '@angular/core';
import { withoutDiacritics } from '@model/rules/diacritics';

/** The text as the last segment of an address. */
@Pipe({ name: 'trailingTitle' })
export class TrailingTitlePipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return withoutDiacritics(text ?? '')
      .replace(/\s+/g, '-')
      .toLowerCase()
      .replace(/[?,.]/g, '')
      .replace(/-$/, '');
  }
}
