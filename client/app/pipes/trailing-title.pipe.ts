import { inject, Pipe, PipeTransform } from '@angular/core';
import { HelpersService } from '@app/services/helpers.service';

/** The text as the last segment of an address. */
@Pipe({ name: 'trailingTitle' })
export class TrailingTitlePipe implements PipeTransform {
  private readonly helpers = inject(HelpersService);

  transform(text: string | null | undefined): string {
    return this.helpers
      .filterOutDiacritics(text)
      .replace(/\s+/g, '-')
      .toLowerCase()
      .replace(/[?,.]/g, '')
      .replace(/-$/, '');
  }
}
