import { Pipe, PipeTransform } from '@angular/core';

/** Hides the domain if the author's name is an e-mail address. */
@Pipe({ name: 'filterEmail' })
export class FilterEmailPipe implements PipeTransform {
  transform<Text extends string | null | undefined>(text: Text): Text | string {
    return text && text.split('@')[0];
  }
}
