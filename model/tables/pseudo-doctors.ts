/*
 * Defines the choices that stand in a list of doctors without being a person. Each has the shape
 * of a user with a doctor profile, so code that shows doctors can show these too: the title is in
 * `firstName`, while `prefix` and `lastName` stay empty. The fixed `_id` is what tells such a
 * choice from a real doctor.
 */
import type { User } from '../records/user';

/** Options such as "first available doctor" are treated like doctors in lists, URLs and questions. */
type PseudoDoctor = User & Required<Pick<User, 'doctorProfile'>>;

export const autoDoctor: PseudoDoctor = {
  _id: 'auto',
  doctorProfile: {
    profilePicture: 'assets/doctors-auto-transparent.png',
    prefix: '',
    firstName: 'Nu cunoști specialitatea?',
    lastName: '',
    about: 'Selectează această opțiune și noi vom trimite întrebarea ta către specialitatea potrivită',
  },
};

export const interpretMedicalTestDoctor: PseudoDoctor = {
  _id: 'interpret-medical-test',
  doctorProfile: {
    profilePicture: 'assets/lab-test-transparent.png',
    prefix: '',
    firstName: 'Interpretare analize',
    lastName: '',
    about: 'Selectează această opțiune și noi vom trimite analizele tale către medicul potrivit',
  },
};

export const dynamicDoctor: PseudoDoctor = {
  _id: 'dynamic',
  doctorProfile: {
    profilePicture: 'assets/dynamic-question-transparent.png',
    prefix: '',
    firstName: 'Primul doctor disponibil',
    lastName: '',
    about: 'Selectează această opțiune și vei primi un răspuns rapid de la primul doctor disponibil',
  },
};
