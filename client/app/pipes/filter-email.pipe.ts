import { Pipe, PipeTransform } from '@angular/core';

/** Keeps the address of an author who signed with one out of sight. */
@Pipe({ name: 'filterEmail' })
export class FilterEmailPipe implements PipeTransform {
  transform<Text extends string | null | undefined>(text: Text): Text | string {
    return text && text.split('@')[0];
  }
}
