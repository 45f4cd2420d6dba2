import { Pipe, PipeTransform } from '@angular/core';

/** Returns the URL that a user has entered, or null if it isn't http(s): other URLs could be scripts. */
@Pipe({ name: 'webAddress' })
export class WebAddressPipe implements PipeTransform {
  transform(text: string | null | undefined): string | null {
    const address = text?.trim() ?? '';
    return /^https?:\/\//i.test(address) ? address : null;
  }
}
