// Names the texts of the client that readers of English would see in Romanian by mistake.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ENGLISH } from '../client/app/i18n/english/english';
import { RomanianForAll, textChecker } from './client-texts';

const APP = 'client/app';

/** A text that goes through i18n all the same needs no entry here: an empty English text keeps it Romanian. */
const romanianForAll: RomanianForAll[] = [
  { where: 'client/app/accounts/add-email.html', why: 'the dialog names its errors in Romanian' },
  { where: 'client/app/accounts/doctor-signup.html', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/accounts/email-verification.html', why: 'opened from a mail, which is in Romanian' },
  { where: 'client/app/accounts/password-reset.html', why: 'opened from a mail, which is in Romanian' },
  { where: 'client/app/doctor-profile', text: 'Înapoi', why: 'Romanian on all pages beside the directory' },
  { where: 'client/app/doctor-profile/my-doctors.ts', why: "for patients of doctors' practices" },
  { where: 'client/app/doctor-profile/testimonials.ts', why: 'only Romanian readers see testimonials' },
  { where: 'client/app/doctor-profile/virtual-practice.ts', why: "for patients of doctors' practices" },
  { where: 'client/app/frame/main-menu', text: 'Română', why: 'each language under its own name' },
  { where: 'client/app/frame/main-menu', text: 'Oprește impersonarea', why: 'for administrators' },
  { where: 'client/app/profile/activation-notice.ts', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/availability-switch.html', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/doctor-badges.html', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/doctor-overview.html', why: 'for doctors, who work in Romanian' },
];

const check = textChecker(ENGLISH, romanianForAll);
const problems = readdirSync(APP, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.(html|ts)$/.test(file) && !file.endsWith('.test.ts'))
  .sort()
  .map((file) => join(APP, file))
  .flatMap((file) => check(file, readFileSync(file, 'utf8')));

problems.forEach((problem) => console.error(problem));
if (problems.length) process.exit(1);
