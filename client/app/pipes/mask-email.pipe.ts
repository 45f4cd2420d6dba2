import { Pipe, PipeTransform } from '@angular/core';

/** Hides the middle of the address, but for names too short to hide any of. */
@Pipe({ name: 'maskEmail' })
export class MaskEmailPipe implements PipeTransform {
  transform<Address extends string | null | undefined>(address: Address): Address | string {
    return (
      address &&
      address.replace(/^(..)(.+)(..@)/, (_, start, middle, end) => start + '*'.repeat(middle.length) + end)
    );
  }
}
