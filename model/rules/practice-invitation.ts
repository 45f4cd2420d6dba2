import type { DoctorProfile } from '../records/doctor-profile';

/** What a patient reads whom a doctor invites to the practice page, line by line. */
export function practiceInvitation(doctor: DoctorProfile, practiceAddress: string): string[] {
  const name = [doctor.prefix, doctor.firstName, doctor.lastName].filter(Boolean).join(' ');
  return [
    `Ai primit o invitație către cabinetul virtual de la ${name}.`,
    `Pentru a putea începe conversația, intră pe acest link: ${practiceAddress}`,
    'O zi frumoasă,',
    'Kelvora',
  ];
}
