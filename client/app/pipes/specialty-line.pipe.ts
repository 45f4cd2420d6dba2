/*
 * Joins a doctor's category and professional title into one translated line, such as "category,
 * title".
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { SignalPipe } from './signal-pipe';

type Titled = Pick<DoctorProfile, 'category' | 'titleCategory'>;

/** Returns the doctor's professional title, unless it is "Altă titulatură" (another title). */
export const shownTitle = ({ titleCategory }: Titled): string | undefined =>
  titleCategory === 'Altă titulatură' ? undefined : titleCategory;

@Pipe({ name: 'specialtyLine', pure: false })
export class SpecialtyLinePipe extends SignalPipe<Titled | undefined> implements PipeTransform {
  protected describe(profile: Titled | undefined): string {
    // Missing parts are dropped before they are translated and joined, so a category without a
    // title gets no trailing comma, and a missing profile gives an empty text.
    return [profile?.category, profile && shownTitle(profile)]
      .filter(Boolean)
      .map((text) => this.translate.instant(text))
      .join(', ');
  }
}
