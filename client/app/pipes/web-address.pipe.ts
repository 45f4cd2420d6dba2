import { Pipe, PipeTransform } from '@angular/core';

/** The address when it leads to the web, else null: what people type may as well be a script. */
@Pipe({ name: 'webAddress' })
export class WebAddressPipe implements PipeTransform {
  transform(text: string | null | undefined): string | null {
    const address = text?.trim() ?? '';
    return /^https?:\/\//i.test(address) ? address : null;
  }
}
