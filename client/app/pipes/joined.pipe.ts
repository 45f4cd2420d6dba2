import { Pipe, PipeTransform } from '@angular/core';

/** Joins the texts that aren't empty. */
@Pipe({ name: 'joined' })
export class JoinedPipe implements PipeTransform {
  transform(texts: readonly (string | null | undefined)[], sign = ', '): string {
    return texts.filter(Boolean).join(sign);
  }
}
