/*
 * Maps a doctor's status colour to its Romanian label; a missing profile, a missing status or one
 * outside the table gives an empty text.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { DoctorProfile } from '@model/records/doctor-profile';

const texts = { green: 'Disponibil', orange: 'Acceptă Programări', red: 'Indisponibil Momentan' };

@Pipe({ name: 'doctorProfileStatusText' })
export class DoctorProfileStatusTextPipe implements PipeTransform {
  transform(profile: Pick<DoctorProfile, 'status'> | null | undefined): string {
    return (profile?.status && texts[profile.status]) ?? '';
  }
}
