/*
 * Narrows a list of specialty names and keeps its order. A given specialty takes precedence over a
 * main type, and without either the primary list remains.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { FORCE_INCLUDE_IN_PRIMARY_LIST, PLATFORM_MAIN_TYPES } from '@model/tables/specialties';

const isMainType = (name: string) => PLATFORM_MAIN_TYPES.some(({ type }) => type === name);
const isInMainType = (name: string) =>
  PLATFORM_MAIN_TYPES.some(({ categories }) => categories.includes(name));

@Pipe({ name: 'filterByPlatformType' })
export class FilterByPlatformTypePipe implements PipeTransform {
  transform(names: readonly string[], mainType?: string | null, specialty?: string | null): string[] {
    if (specialty) return names.filter((name) => name === specialty);
    if (mainType) return names.filter((name) => isMainType(name) || isInMainType(name));
    // Categories of a main type are left out unless FORCE_INCLUDE_IN_PRIMARY_LIST names them; a
    // main type's own name is dropped in any case.
    return names.filter(
      (name) => !isMainType(name) && (!isInMainType(name) || FORCE_INCLUDE_IN_PRIMARY_LIST.includes(name)),
    );
  }
}
