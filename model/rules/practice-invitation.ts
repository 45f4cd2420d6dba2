/*
 * Builds the Romanian message that invites a patient to a doctor's virtual practice, as an array
 * of text lines with the given address inserted unchanged.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import { doctorName } from './doctor-title';

export function practiceInvitation(doctor: DoctorProfile, practiceAddress: string): string[] {
  return [
    `Ai primit o invitație către cabinetul virtual de la ${doctorName(doctor)}.`,
    `Pentru a putea începe conversația, intră pe acest link: ${practiceAddress}`,
    'O zi frumoasă,',
    'Kelvora',
  ];
}
