/*
 * Capitalises the first letter and keeps the rest; null, undefined and empty text pass through
 * unchanged.
 */
import { Pipe, PipeTransform } from '@angular/core';

@Pipe({ name: 'displayCity' })
export class DisplayCityPipe implements PipeTransform {
  transform<Name extends string | null | undefined>(name: Name): Name | string {
    return name && name[0].toUpperCase() + name.slice(1);
  }
}
