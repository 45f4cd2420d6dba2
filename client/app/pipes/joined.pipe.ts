import { Pipe, PipeTransform } from '@angular/core';

/** What there is of several texts, in one line. */
@Pipe({ name: 'joined' })
export class JoinedPipe implements PipeTransform {
  transform(texts: readonly (string | null | undefined)[], sign = ', '): string {
    return texts.filter(Boolean).join(sign);
  }
}
