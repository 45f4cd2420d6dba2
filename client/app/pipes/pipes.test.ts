/*
 * Tests pipes and plain functions by comparing their results with fixed texts and addresses. Many
 * cases are rows of a table for it.each, and a row starts with the rule it checks, which becomes
 * the test's name, so a failure names the broken rule. The pipes are created with new and called
 * without a template; only TrailingTitlePipe is given an injection context. Where two results
 * belong together, such as full name and first name, one row checks both against the same input.
 */
import { TestBed } from '@angular/core/testing';
import { AWS_CLOUDFRONT_BASE_URL, absoluteUrl } from '@model/deployment';
import type { Question } from '@model/records/question';
import type { User } from '@model/records/user';
import { DoctorDocumentsSettings } from '@model/tables/documents';
import { DoctorCategories, PLATFORM_MAIN_TYPES, VETERINARY_CATEGORY } from '@model/tables/specialties';
import { AlternateDocNamePipe } from './alternate-doc-name.pipe';
import { AnswerCountPipe } from './answer-count.pipe';
import { displayName } from './display-name.pipe';
import { DisplayPaymenErrorPipe } from './display-payment-error.pipe';
import { DisplaySummaryPipe } from './display-summary.pipe';
import { FilterByPlatformTypePipe } from './filter-by-platform-type.pipe';
import { FirstNamePipe } from './first-name.pipe';
import { MaskEmailPipe } from './mask-email.pipe';
import { ParseTimePipe } from './parse-time.pipe';
import { PatientGenderPipe } from './patient-gender.pipe';
import { profileImageSrc } from './profile-image-src.pipe';
import { SpecialtyIconsPipe } from './specialty-icons.pipe';
import { TrailingTitlePipe } from './trailing-title.pipe';
import { TruncatePipe } from './truncate.pipe';

const emails = [{ address: 'ana@example.org' }];
const ana = { firstName: 'Ana', lastName: 'Pop' };
const drAna = { ...ana, prefix: 'Dr.' };

// Both names come from namedProfile, which goes through administrator, doctor and patient whatever
// the order of the roles: for ['doctor', 'admin'] the administrator's profile wins, and it has no
// prefix. A profile is skipped if the user lacks its role or if it has no last name. If none is
// left, the e-mail address is used, or an empty text if there is no address either.
it.each<[rule: string, user: Partial<User> | undefined, name: string, firstName: string]>([
  ['no name is displayed if the user is unknown', undefined, '', ''],
  ['no name is displayed for a user with neither profile nor e-mail address', { roles: ['patient'] }, '', ''],
  [
    "a patient's name is displayed, not the e-mail address",
    { roles: ['patient'], emails, patientProfile: ana },
    'Ana Pop',
    'Ana',
  ],
  [
    'a patient without a last name is displayed by e-mail address',
    { roles: ['patient'], emails, patientProfile: { ...ana, lastName: '' } },
    'ana@example.org',
    'ana@example.org',
  ],
  ['a doctor is displayed with "Dr."', { roles: ['doctor'], doctorProfile: drAna }, 'Dr. Ana Pop', 'Ana'],
  [
    'a doctor without a title is displayed by name',
    { roles: ['doctor'], doctorProfile: { ...ana, prefix: '' } },
    'Ana Pop',
    'Ana',
  ],
  [
    "if a patient's account also contains doctor data, the name in the doctor data is not displayed",
    { roles: ['patient'], doctorProfile: ana, emails: [] },
    '',
    '',
  ],
  [
    'the name of an administrator who is also a doctor is displayed without "Dr."',
    { roles: ['doctor', 'admin'], adminProfile: ana, doctorProfile: drAna },
    'Ana Pop',
    'Ana',
  ],
])('%s', (_rule, user, name, firstName) => {
  expect(displayName(user)).toBe(name);
  expect(new FirstNamePipe().transform(user)).toBe(firstName);
});

it("a user's summary has the role, and for doctors the specialty and title if known", () => {
  const summary = (user: Omit<User, '_id'>) => new DisplaySummaryPipe().transform({ _id: 'id', ...user });
  const doctorProfile = { ...ana, category: 'Pediatrie', titleCategory: 'Medic Primar' };
  expect(summary({ roles: ['doctor'], doctorProfile })).toBe('Doctor, Pediatrie, Medic Primar');
  expect(summary({ roles: ['doctor'], doctorProfile: ana })).toBe('Doctor');
  expect(summary({ roles: ['patient'] })).toBe('Pacient');
});

const media = AWS_CLOUDFRONT_BASE_URL;
const graph = 'https://graph.facebook.com';

// Each path is expected twice: directly after the media address, and after the segments for format
// and size, where the single size 64 becomes 64x64. The rows that already contain "doctors" make
// sure that the folder isn't added a second time.
it.each([
  ['the prefix "/profile-picture" is removed from the URL of a picture', '/profile-picture/ana', 'ana'],
  ['the folder "doctors" is added to thumbnail URLs', '/profile-picture/ana-thumb', 'doctors/ana-thumb'],
  ['doctor pictures are loaded from the folder "doctors"', '/profile-picture/doctors/ana', 'doctors/ana'],
  [
    'the folder "doctors" is not added to a thumbnail URL that already contains the folder',
    '/profile-picture/doctors/ana-thumb',
    'doctors/ana-thumb',
  ],
  [
    'the folder "assets" is replaced by "icons" in the URL of the lab test picture',
    'assets/lab-test-transparent.png',
    'icons/lab-test-transparent.png',
  ],
])('%s', (_rule, reference, path) => {
  expect(profileImageSrc(reference)).toBe(`${media}/${path}`);
  expect(profileImageSrc(reference, 'webp', '64')).toBe(`${media}/filters:format(webp)/64x64/${path}`);
});

// None of these references leads to the media server, so format and size must have no effect and
// both calls expect the same address. Undefined and the empty text are each returned as they are.
it.each([
  ['if a user has no profile picture, the picture URL is undefined, not a broken URL', undefined, undefined],
  ['an empty picture name gives an empty URL', '', ''],
  ['the API version is added to a Facebook picture URL', `${graph}/12/picture`, `${graph}/v8.0/12/picture`],
  [
    'a Facebook picture URL that already contains the API version is not changed',
    `${graph}/v8.0/12/picture`,
    `${graph}/v8.0/12/picture`,
  ],
  [
    'a picture URL that starts with "data:" is not rewritten to a server URL',
    'data:image/png;base64,AA',
    'data:image/png;base64,AA',
  ],
  [
    "an uploaded picture is loaded from the platform's own server, not from the media server",
    '/uploads/ana.png',
    absoluteUrl('uploads/ana.png'),
  ],
])('%s', (_rule, reference, address) => {
  expect(profileImageSrc(reference)).toBe(address);
  expect(profileImageSrc(reference, 'webp', '64')).toBe(address);
});

it("the URL of an icon contains the specialty's name without diacritics", () => {
  const icon = new SpecialtyIconsPipe();
  // The size 50 becomes 50x50, and the name loses its diacritics but keeps its capital letter and
  // its spaces.
  expect(icon.transform('Medicină de familie', 'webp', '50')).toBe(
    `${media}/filters:format(webp)/50x50/icons/Medicina de familie.png`,
  );
  expect(icon.transform('Obstetrică-Ginecologie')).toBe(`${media}/icons/Obstetrica-Ginecologie.png`);
  expect(icon.transform(undefined)).toBeUndefined();
});

it('specialties can be filtered by name or by group', () => {
  // 'Stomatologi' is added because it names a main type, which the filter treats differently from
  // the categories in that type.
  const names = [...DoctorCategories, 'Stomatologi'];
  const list = (mainType?: string, specialty?: string) =>
    new FilterByPlatformTypePipe().transform(names, mainType, specialty);
  const members = PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories);

  expect(list('Nutriție', 'Dietetică')).toEqual(['Dietetică']);
  // Compared as sets, because the filter keeps the order of names and not that of members.
  expect(new Set(list('Stomatologi'))).toEqual(new Set([...members, 'Stomatologi']));
  const main = list();
  expect(main).toContain('Diabet zaharat, nutriție și boli metabolice');
  // Members of the main types are left out, and the + 1 is for the one that
  // FORCE_INCLUDE_IN_PRIMARY_LIST lets back in. 'Stomatologi' is dropped as well, so it isn't
  // counted.
  expect(main).toHaveLength(DoctorCategories.length - members.length + 1);
});

it('the membership certificate has a different name for veterinarians than for other doctors', () => {
  // The certificate changes its name with the veterinary category, while the permit shows that a
  // document can keep its name there.
  const { certificate, permit } = DoctorDocumentsSettings;
  const name = new AlternateDocNamePipe();
  expect(name.transform(certificate.displayName, VETERINARY_CATEGORY)).toBe(certificate.displayNameVet);
  expect(name.transform(certificate.displayName, 'Pediatrie')).toBe(certificate.displayName);
  expect(name.transform(permit.displayName, VETERINARY_CATEGORY)).toBe(permit.displayName);
});

// The first row also loses the space and the question mark at its end without leaving a hyphen,
// and the second turns two spaces into one hyphen.
it.each([
  ['a text is put into a URL without diacritics', 'Nu cunoști specialitatea ?', 'nu-cunosti-specialitatea'],
  ['spaces in a text become a hyphen in a URL', 'Medicină  de familie', 'medicina-de-familie'],
  ['when a URL is built from a name, a missing name adds nothing, not the word "undefined"', undefined, ''],
])('%s', (_rule, text, segment) => {
  const pipe = TestBed.runInInjectionContext(() => new TrailingTitlePipe());
  expect(pipe.transform(text)).toBe(segment);
});

const gender = (value: NonNullable<Question['patientDetails']>['gender']) =>
  new PatientGenderPipe().transform({ patientDetails: { gender: value } });
/**
 * The pattern needs five characters before the "@": "ana1" is too short, while "anapop" splits
 * into "an", "ap" and "op", which gives two asterisks.
 */
const maskEmail = (address: string) => new MaskEmailPipe().transform(address);
const answerCount = (count?: number) => new AnswerCountPipe().transform(count);
/**
 * 0 is the code of an accepted payment here, so it must not be treated like a missing code.
 */
const paymentResult = (code?: number) => new DisplayPaymenErrorPipe().transform(code);

// The results are worked out while the table is built, so a test only compares two texts.
// 7,530,000 milliseconds are 125.5 minutes, rounded to 126 and written as 2 hours and 6 minutes.
// "Pisică!" has exactly 7 characters and stays whole. With a limit of 8, "un câine" would just
// fit, but the cut goes back to the last space within those characters and leaves "un".
it.each([
  ['a short e-mail address is displayed in full', maskEmail('ana1@example.org'), 'ana1@example.org'],
  ['the middle of a long e-mail address is hidden', maskEmail('anapop@example.org'), 'an**op@example.org'],
  ['an unknown number of answers is displayed as "no answer"', answerCount(undefined), 'Niciun răspuns'],
  ['for one answer, the singular "Un răspuns" is displayed', answerCount(1), 'Un răspuns'],
  ['for five answers, the plural "5 Răspunsuri" is displayed', answerCount(5), '5 Răspunsuri'],
  ['a successful payment is displayed as accepted', paymentResult(0), 'Plata a fost acceptată'],
  ['an unknown payment result is displayed as an error', paymentResult(40), 'Eroare generică'],
  ['a missing payment result is displayed as an error', paymentResult(undefined), 'Eroare generică'],
  ['the gender "nu stiu" is displayed as unknown', gender('nu stiu'), 'Necunoscut'],
  ['the gender "altul" is displayed with a capital letter', gender('altul'), 'Altul'],
  ['if a patient entered no gender, the displayed gender is blank, not "unknown"', gender(undefined), ''],
  [
    'a duration is displayed in hours and minutes',
    new ParseTimePipe().transform(7_530_000),
    '<b>2 ore</b> și <b>6 minute</b>',
  ],
  ['a long text is cut after 7 characters', new TruncatePipe().transform('Ciobănesc german'), 'Ciobăne...'],
  ['a short text is displayed in full', new TruncatePipe().transform('Pisică!'), 'Pisică!'],
  [
    'with the option for whole words, a long text is cut at a space, not inside a word',
    new TruncatePipe().transform('un câine mic', 8, true, '…'),
    'un…',
  ],
])('%s', (_rule, text, expected) => {
  expect(text).toBe(expected);
});
