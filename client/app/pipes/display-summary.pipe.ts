/*
 * Checks the roles from administrator down to patient, so a user with several roles gets the text
 * of the first match only.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { User } from '@model/records/user';

/** Returns the user's role, and for doctors also specialty and title. */
@Pipe({ name: 'displaySummary' })
export class DisplaySummaryPipe implements PipeTransform {
  transform(user: User | null | undefined): string {
    if (user?.roles?.includes('admin')) return 'Administrator';
    if (user?.roles?.includes('doctor')) {
      const { category, titleCategory } = user.doctorProfile ?? {};
      // An unknown category or title is dropped, which may leave just "Doctor".
      return ['Doctor', category, titleCategory].filter(Boolean).join(', ');
    }
    return user?.roles?.includes('patient') ? 'Pacient' : '';
  }
}
