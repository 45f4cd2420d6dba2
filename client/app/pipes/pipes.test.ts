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

it.each<[Partial<User> | undefined, name: string, firstName: string]>([
  [undefined, '', ''],
  [{ roles: ['patient'] }, '', ''],
  [{ roles: ['patient'], emails, patientProfile: ana }, 'Ana Pop', 'Ana'],
  [
    { roles: ['patient'], emails, patientProfile: { ...ana, lastName: '' } },
    'ana@example.org',
    'ana@example.org',
  ],
  [{ roles: ['doctor'], doctorProfile: { ...ana, prefix: 'Dr.' } }, 'Dr. Ana Pop', 'Ana'],
  [{ roles: ['doctor'], doctorProfile: { ...ana, prefix: '' } }, 'Ana Pop', 'Ana'],
  [{ roles: ['patient'], doctorProfile: ana, emails: [] }, '', ''],
  [
    { roles: ['doctor', 'admin'], adminProfile: ana, doctorProfile: { ...ana, prefix: 'Dr.' } },
    'Ana Pop',
    'Ana',
  ],
])('the full name and the first name of %o are %o and %o', (user, name, firstName) => {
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
const small = `${media}/filters:format(webp)/64x64`;
const graph = 'https://graph.facebook.com';

it.each([
  [undefined, undefined, undefined],
  ['', '', ''],
  ['/profile-picture/ana', `${media}/ana`, `${small}/ana`],
  ['/profile-picture/ana-thumb', `${media}/doctors/ana-thumb`, `${small}/doctors/ana-thumb`],
  ['/profile-picture/doctors/ana', `${media}/doctors/ana`, `${small}/doctors/ana`],
  ['/profile-picture/doctors/ana-thumb', `${media}/doctors/ana-thumb`, `${small}/doctors/ana-thumb`],
  [
    'assets/lab-test-transparent.png',
    `${media}/icons/lab-test-transparent.png`,
    `${small}/icons/lab-test-transparent.png`,
  ],
  [`${graph}/12/picture`, `${graph}/v8.0/12/picture`, `${graph}/v8.0/12/picture`],
  [`${graph}/v8.0/12/picture`, `${graph}/v8.0/12/picture`, `${graph}/v8.0/12/picture`],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA', 'data:image/png;base64,AA'],
  ['/uploads/ana.png', absoluteUrl('uploads/ana.png'), absoluteUrl('uploads/ana.png')],
])('the URL of the picture %o is %o', (reference, address, smallAddress) => {
  expect(profileImageSrc(reference)).toBe(address);
  expect(profileImageSrc(reference, 'webp', '64')).toBe(smallAddress);
});

it("the URL of an icon contains the specialty's name without diacritics", () => {
  const icon = new SpecialtyIconsPipe();
  expect(icon.transform('Medicină de familie', 'webp', '50')).toBe(
    `${media}/filters:format(webp)/50x50/icons/Medicina de familie.png`,
  );
  expect(icon.transform('Obstetrică-Ginecologie')).toBe(`${media}/icons/Obstetrica-Ginecologie.png`);
  expect(icon.transform(undefined)).toBeUndefined();
});

it('specialties can be filtered by name or by group', () => {
  const names = [...DoctorCategories, 'Stomatologi'];
  const list = (mainType?: string, specialty?: string) =>
    new FilterByPlatformTypePipe().transform(names, mainType, specialty);
  const members = PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories);

  expect(list('Nutriție', 'Dietetică')).toEqual(['Dietetică']);
  expect(new Set(list('Stomatologi'))).toEqual(new Set([...members, 'Stomatologi']));
  const main = list();
  expect(main).toContain('Diabet zaharat, nutriție și boli metabolice');
  expect(main).toHaveLength(DoctorCategories.length - members.length + 1);
});

it('the membership certificate has a different name for veterinarians than for other doctors', () => {
  const { certificate, permit } = DoctorDocumentsSettings;
  const name = new AlternateDocNamePipe();
  expect(name.transform(certificate.displayName, VETERINARY_CATEGORY)).toBe(certificate.displayNameVet);
  expect(name.transform(certificate.displayName, 'Pediatrie')).toBe(certificate.displayName);
  expect(name.transform(permit.displayName, VETERINARY_CATEGORY)).toBe(permit.displayName);
});

it.each([
  ['Nu cunoști specialitatea ?', 'nu-cunosti-specialitatea'],
  ['Medicină  de familie', 'medicina-de-familie'],
  [undefined, ''],
])('the text %o becomes "%s" in a URL', (text, segment) => {
  const pipe = TestBed.runInInjectionContext(() => new TrailingTitlePipe());
  expect(pipe.transform(text)).toBe(segment);
});

const gender = (value: NonNullable<Question['patientDetails']>['gender']) =>
  new PatientGenderPipe().transform({ patientDetails: { gender: value } });

it.each([
  ['a short e-mail address', new MaskEmailPipe().transform('ana1@example.org'), 'ana1@example.org'],
  ['a long e-mail address', new MaskEmailPipe().transform('anapop@example.org'), 'an**op@example.org'],
  ['an unknown answer count', new AnswerCountPipe().transform(undefined), 'Niciun răspuns'],
  ['the answer count 1', new AnswerCountPipe().transform(1), 'Un răspuns'],
  ['the answer count 5', new AnswerCountPipe().transform(5), '5 Răspunsuri'],
  [
    'the result code of a successful payment',
    new DisplayPaymenErrorPipe().transform(0),
    'Plata a fost acceptată',
  ],
  ['an unknown payment result code', new DisplayPaymenErrorPipe().transform(40), 'Eroare generică'],
  ['a missing payment result code', new DisplayPaymenErrorPipe().transform(undefined), 'Eroare generică'],
  ['the gender "nu stiu"', gender('nu stiu'), 'Necunoscut'],
  ['the gender "altul"', gender('altul'), 'Altul'],
  ['a missing gender', gender(undefined), ''],
  [
    'a duration of two hours and six minutes',
    new ParseTimePipe().transform(7_530_000),
    '<b>2 ore</b> și <b>6 minute</b>',
  ],
  ['a text longer than the limit', new TruncatePipe().transform('Ciobănesc german'), 'Ciobăne...'],
  ['a text within the limit', new TruncatePipe().transform('Pisică!'), 'Pisică!'],
  ['a text shortened between words', new TruncatePipe().transform('un câine mic', 8, true, '…'), 'un…'],
])('%s is displayed as $2', (_what, text, expected) => {
  expect(text).toBe(expected);
});
