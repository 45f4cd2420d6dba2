// Checks the English translations of the client's texts.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DICTIONARIES, ENGLISH } from '../client/app/i18n/english/english';
import { MobilpayErrorMessages } from '../model/tables/payment-messages';
import { patientHelp } from '../platform/demo/help-questions';
import { RomanianForAll, conflictingTranslations, textChecker } from './client-texts';

/**
 * The path is relative, so the script has to start in the repository root. The exceptions below
 * begin with the same prefix, because they are compared with paths built from it.
 */
const APP = 'client/app';

/** Screens for doctors, which are always in Romanian. */
const forDoctors = [
  'client/app/conversation/doctor/',
  'client/app/video-meetings/schedule',
  'client/app/conversations/no-questions.ts',
  'client/app/doctor-account',
  'client/app/doctor-editor',
  'client/app/doctor-profile/testimonial-',
  'client/app/invoices/invoice-details.ts',
  'client/app/practice/doctor-virtual-practice',
  'client/app/practice/practice-',
  'client/app/profile/activation-notice.ts',
  'client/app/profile/availability-switch',
  'client/app/profile/doctor-',
];
/**
 * Each title becomes an exception for the routes file, with the site's name added: "Documente"
 * exempts exactly "Documente | Kelvora" there.
 */
const doctorsTitles = [
  'Consultații video',
  'Documente',
  'Interpretare analize',
  'Noutăți',
  'Testimoniale',
  'Invită în cabinetul virtual',
  'Setări cabinet virtual',
  'Invită pacienți',
  'Panou de control',
];
/**
 * An entry with a text exempts just that exact text under its path; an entry without one exempts
 * the whole path. This concerns text that isn't sent through i18n: what is sent there needs
 * English on these screens too.
 */
const romanianForAll: RomanianForAll[] = [
  ...doctorsTitles.map((title) => ({
    where: 'client/app/frame/routes.ts',
    text: `${title} | Kelvora`,
    why: 'a page of doctors or administrators',
  })),
  { where: 'client/app/conversation/question-bubble.html', text: 'Întrebare scrisă:', why: 'for doctors' },
  { where: 'client/app/conversations/conversation-status.ts', text: 'Ai trimis răspuns', why: 'for doctors' },
  { where: 'client/app/conversations/conversations-list.ts', text: 'În așteptare', why: 'for doctors' },
  { where: 'client/app/directory', text: 'Doctorul nu a putut fi mutat.', why: 'for administrators' },
  {
    where: 'client/app/question-wizard/imaging-source.ts',
    text: 'arhivă imagistică medicală',
    why: 'for analytics',
  },
  { where: 'client/app/question-wizard/patient-fields.ts', text: 'nu stiu', why: 'as it is stored' },
  { where: 'client/app/patient-account/wallet.html', text: 'sau', why: 'the same in both languages' },
  ...forDoctors.map((where) => ({ where, why: 'for doctors' })),
  { where: 'client/app/control-panel', why: 'for administrators, who work in Romanian' },
  { where: 'client/app/frame/main-menu', text: 'Română', why: 'each language under its own name' },
  { where: 'client/app/frame/main-menu', text: 'Oprește impersonarea', why: 'for administrators' },
];

const check = textChecker(ENGLISH, romanianForAll);
/**
 * The names come back relative to the client folder, so they are joined with it again. Sorting
 * keeps the report in a stable order.
 */
const files = readdirSync(APP, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.(html|ts)$/.test(file) && !file.endsWith('.test.ts'))
  .sort()
  .map((file) => join(APP, file));
/**
 * These texts are defined outside the client folder, where the scan below doesn't look, so they
 * are looked up in the dictionary directly.
 */
const textsOutsideClient = [
  ...patientHelp.flatMap(({ question, answer }) => [question, answer]),
  ...Object.values(MobilpayErrorMessages),
];
const problems = [
  ...textsOutsideClient.filter((text) => !ENGLISH.has(text!)).map((text) => `"${text}" has no English`),
  ...conflictingTranslations(DICTIONARIES),
  ...files.flatMap((file) => check(file, readFileSync(file, 'utf8'))),
];

// The whole list is printed before the exit code makes the check fail, so one run shows all that
// has to be translated.
problems.forEach((problem) => console.error(problem));
if (problems.length) process.exit(1);
