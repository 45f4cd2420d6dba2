/*
 * Defines the patients and the administrator, along with the ids by which other data refers to
 * them. Three accounts are written out by hand and the rest are generated from a list of names.
 * Sign-in emails and account emails are separate literals, so a change to one has to be repeated
 * in the other.
 */
import type { User, UserRole } from '../../model/records/user';
import { cardiologist, demoId, doctorId, Times } from './demo-values';

/**
 * Also the default owner of the questions built by demoQuestions.
 */
export const maria = demoId('Maria');
export const ion = demoId('Ion');
export const admin = demoId('administrator');

/** Demo accounts for signing in. The first account of each role has the most data. */
export const demoLogins: { role: UserRole; email: string; password: string }[] = [
  { role: 'patient', email: 'maria@example.org', password: 'parola-maria' },
  { role: 'patient', email: 'ion@example.org', password: 'parola-ion' },
  { role: 'doctor', email: 'ana.padureanu@example.org', password: 'parola-ana' },
  { role: 'admin', email: 'admin@example.org', password: 'parola-admin' },
];

/**
 * Split twice, once for ids and once for accounts. Commas separate people, and one space separates
 * first name from last name.
 */
const otherNames =
  'Alexandra Dobre,Călin Marin,Dana Voicu,Eugen Tănase,Florica Neagu,Gelu Sandu,Irina Manea,Lili Oprea,Mircea Toma,Nora Bălan,Petre Dinu,Vera Costache';

/**
 * Same order as the names, so that demoPeople can pair an id with its account by index.
 */
export const otherPatients = otherNames.split(',').map((name) => demoId(name));

/**
 * One object shared by several accounts, so changing it in place would affect them all.
 */
const password = { password: true };

export const demoPeople = (times: Times): User[] => [
  {
    _id: maria,
    roles: ['patient'],
    emails: [{ address: 'maria@example.org' }],
    services: password,
    createdAt: times.daysAgo(300),
    lastActiveAt: times.hoursAgo(2),
    userSource: 'cv-ana.padureanu',
    marketingCommunicationOptions: ['account', 'account-sms', 'marketing'],
    searchHistory: [
      { type: 'Specialty', categoryName: 'Cardiologie', count: 3, lastUsed: times.daysAgo(1) },
      { type: 'Doctor', doctorId: doctorId('Dermatovenerologie'), count: 1, lastUsed: times.daysAgo(6) },
    ],
    patientProfile: {
      firstName: 'Maria',
      lastName: 'Popa',
      phone: '0700 000 001',
      credits: 150,
      mobilpay: { panMasked: '4****4242', tokenExpirationDate: times.inDays(500) },
      myDoctors: [cardiologist],
      isAmbassador: true,
      ambassadorActivationDate: times.daysAgo(120),
    },
  },
  {
    _id: ion,
    roles: ['patient'],
    emails: [{ address: 'ion@example.org' }],
    services: password,
    createdAt: times.daysAgo(9),
    lastActiveAt: times.daysAgo(1),
    patientProfile: { firstName: 'Ion', lastName: 'Rusu' },
  },
  {
    _id: admin,
    roles: ['admin'],
    emails: [{ address: 'admin@example.org' }],
    services: password,
    createdAt: times.daysAgo(900),
    lastActiveAt: times.hoursAgo(1),
    adminProfile: { firstName: 'Irina', lastName: 'Lazăr' },
  },
  ...otherNames.split(',').map((name, index): User => {
    // Words after the second one would be dropped.
    const [firstName = '', lastName = ''] = name.split(' ');
    // Every fourth generated account uses Google instead of a password: indexes 3, 7 and 11.
    // Account age grows by 17 days per step, so index 2 was created 54 days ago and last active 3
    // days ago.
    return {
      _id: otherPatients[index]!,
      roles: ['patient'],
      emails: [{ address: `pacient${index + 1}@example.org` }],
      services: index % 4 === 3 ? { google: true } : password,
      createdAt: times.daysAgo(20 + index * 17),
      lastActiveAt: times.daysAgo(index + 1),
      marketingCommunicationOptions: ['account'],
      patientProfile: { firstName, lastName },
    };
  }),
];
