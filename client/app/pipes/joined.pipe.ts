/*
 * Joins texts with a separator, skipping empty, null and undefined ones without a gap.
 */
import { Pipe, PipeTransform } from '@angular/core';

@Pipe({ name: 'joined' })
export class JoinedPipe implements PipeTransform {
  transform(texts: readonly (string | null | undefined)[], sign = ', '): string {
    return texts.filter(Boolean).join(sign);
  }
}
