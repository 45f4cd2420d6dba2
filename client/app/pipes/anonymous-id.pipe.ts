import { Pipe, PipeTransform } from '@angular/core';
import { getAnonymousId } from '@model/rules/anonymous-id';

@Pipe({ name: 'anonymousId' })
export class AnonymousIdPipe implements PipeTransform {
  transform(id: string | null | undefined): string {
    return getAnonymousId(id) ?? '';
  }
}
