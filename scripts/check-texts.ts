// Names the texts of the client that readers of English would see in Romanian by mistake.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ENGLISH } from '../client/app/i18n/english/english';
import { RomanianForAll, textChecker } from './client-texts';

const APP = 'client/app';

const romanianForAll: RomanianForAll[] = [
  {
    where: 'client/app/conversation/companions/confirm-consultation-dates.ts',
    why: 'for doctors, who work in Romanian',
  },
  {
    where: 'client/app/conversation/companions/consultation-dates-checklist.ts',
    why: 'for doctors, who work in Romanian',
  },
  {
    where: 'client/app/conversation/companions/doctor-app-review.ts',
    why: 'for doctors, who work in Romanian',
  },
  {
    where: 'client/app/conversation/companions/doctor-feedback.ts',
    why: 'for doctors, who work in Romanian',
  },
  {
    where: 'client/app/conversation/companions/confirm-answer.ts',
    text: 'Modifică scrisoarea medicală',
    why: 'for doctors, who work in Romanian',
  },
  {
    where: 'client/app/conversation/companions/report-problem.html',
    text: 'Dacă exista orice fel de problemă cu această întrebare trimite un mesaj către echipa Kelvora.',
    why: 'for doctors, who work in Romanian',
  },
  { where: 'client/app/conversation/companions/app-install-prompt.ts', why: 'nothing opens it yet' },
  { where: 'client/app/doctor-profile/testimonial-image.ts', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/control-panel', why: 'for administrators, who work in Romanian' },
  { where: 'client/app/conversations/no-questions.ts', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/doctor-editor', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/doctor-account', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/frame/main-menu', text: 'Română', why: 'each language under its own name' },
  { where: 'client/app/frame/main-menu', text: 'Oprește impersonarea', why: 'for administrators' },
  {
    where: 'client/app/practice/doctor-virtual-practice',
    why: 'for doctors, who work in Romanian',
  },
  { where: 'client/app/invoices/invoice-details.ts', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/practice/practice-', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/activation-notice.ts', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/availability-switch.html', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/doctor-badges.html', why: 'for doctors, who work in Romanian' },
  { where: 'client/app/profile/doctor-entries.html', why: 'for doctors, who work in Romanian' },
];

const check = textChecker(ENGLISH, romanianForAll);
const problems = readdirSync(APP, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.(html|ts)$/.test(file) && !file.endsWith('.test.ts'))
  .sort()
  .map((file) => join(APP, file))
  .flatMap((file) => check(file, readFileSync(file, 'utf8')));

problems.forEach((problem) => console.error(problem));
if (problems.length) process.exit(1);
