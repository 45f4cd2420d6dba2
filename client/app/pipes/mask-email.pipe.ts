import { Pipe, PipeTransform } from '@angular/core';

/** Hides the middle of an e-mail address, as "an**op@example.org", if more than four characters precede the "@". */
@Pipe({ name: 'maskEmail' })
export class MaskEmailPipe implements PipeTransform {
  transform<Address extends string | null | undefined>(address: Address): Address | string {
    return (
      address &&
      address.replace(/^(..)(.+)(..@)/, (_, start, middle, end) => start + '*'.repeat(middle.length) + end)
    );
  }
}
