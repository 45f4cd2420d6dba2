/*
 * Builds the URL of a specialty's icon on the media server. The icon's file name is the specialty
 * without its diacritics, and a missing or empty specialty gives undefined.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { withoutDiacritics } from '@model/rules/diacritics';
import { pictureUrl } from './profile-image-src.pipe';

@Pipe({ name: 'specialtyIcons' })
export class SpecialtyIconsPipe implements PipeTransform {
  transform(specialty: string | null | undefined, format?: string, size?: string): string | undefined {
    if (!specialty) return undefined;
    return pictureUrl(`/icons/${withoutDiacritics(specialty, 'NFKD')}.png`, format, size);
  }
}
