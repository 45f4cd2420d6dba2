import { Pipe, PipeTransform } from '@angular/core';
import type { BilingualText } from '@model/records/medical-test';

/** Returns the Romanian name, with the English name in brackets. */
@Pipe({ name: 'bothNames' })
export class BothNamesPipe implements PipeTransform {
  transform(name: BilingualText | undefined): string {
    return [name?.ro, name?.en && `(${name.en})`].filter(Boolean).join(' ');
  }
}
