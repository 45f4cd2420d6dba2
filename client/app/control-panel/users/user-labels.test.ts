/*
 * Checks the labels that the control panel shows for users, patients and doctors. Small helpers
 * build a user from a partial profile, run the label functions and turn each label into one line
 * of text, which the tests compare with literals. Tests about one subject pick their labels by a
 * word in the tooltip, so they don't depend on the rest of the row.
 */
import { expect, test } from 'vitest';
import type { DoctorDocument, DoctorProfile } from '@model/records/doctor-profile';
import type { PatientProfile, User } from '@model/records/user';
import type { RowLabel } from '../shared/row-label';
import { accountLabels, identityLabels } from './user-labels';

/**
 * Writes a label as colour in brackets, icons, quoted text and state, and skips the parts that are
 * missing. An expired identity card reads `(orange) "CI" green check`.
 */
const read = ({ colour, icons = [], text, state }: RowLabel) =>
  [colour && `(${colour})`, ...icons, text && `"${text}"`, state].filter(Boolean).join(' ');
/**
 * Drops the first label, the account's age, because it depends on the current time.
 */
const labelsOf = (user: Partial<User>) => accountLabels({ _id: 'u', ...user }, new Date()).slice(1);
const patient = (profile: Partial<PatientProfile>) =>
  labelsOf({ patientProfile: { firstName: 'Ion', lastName: 'Rusu', ...profile } });
const doctor = (profile: Partial<DoctorProfile>) =>
  labelsOf({ doctorProfile: { firstName: 'Ana', lastName: 'Radu', ...profile } });
/**
 * The match is case-sensitive: "contract" finds the warning about a missing contract, while
 * "Contract" finds the label of the active one.
 */
const about = (labels: readonly RowLabel[], ...words: string[]) =>
  labels
    .filter(({ tooltip }) => words.some((word) => tooltip.includes(word)))
    .map((label) => `${read(label)}: ${label.tooltip}`);

// Facebook comes before Google whatever the order in `services`, because the icons follow the
// order of the table in `user-labels.ts`. A password has no entry there, which leads to the mail
// icon.
test.each([
  ['logs in with a password has a mail icon', { password: 1 }, 'mail "a@b.ro"'],
  [
    'can log in with both Google and Facebook has an icon for each',
    { google: 1, facebook: 1 },
    'facebook f google "a@b.ro"',
  ],
  ['logs in with Apple has an Apple icon', { apple: 1 }, 'apple "a@b.ro"'],
])('in the control panel, a user who %s', (_title, services, label) => {
  const user = { _id: 'u', services, emails: [{ address: 'a@b.ro' }] };
  expect(identityLabels(user, false).map(read)).toContain(label);
});

// The first user has no patient profile, so no note label is expected beside the chat.
test.each<[string, Partial<User>, boolean, string[]]>([
  ['open an existing chat with a user', {}, true, ['question circle outline: Deschide conversația']],
  [
    'start a chat with a patient and to add a note if neither exists',
    { patientProfile: { firstName: 'Ion', lastName: 'Rusu' } },
    false,
    ['question circle: Începe o conversație', 'plus: Adaugă notă'],
  ],
  [
    "edit a patient's note even if its date is missing",
    { patientProfile: { firstName: 'Ion', lastName: 'Rusu', notes: { note: 'Sună luni.' } } },
    false,
    [
      'question circle: Începe o conversație',
      '(blue) edit: Editează notă (ultima actualizare: data indisponibilă )',
    ],
  ],
])('the control panel offers to %s', (_state, user, isTalking, labels) => {
  expect(about(identityLabels({ _id: 'u', ...user }, isTalking), 'conversați', 'notă')).toEqual(labels);
});

test('administrators see which features are free for a patient', () => {
  // This is 07:05 UTC, which falls on 1 March in any zone from UTC−7 eastwards. The ambassador
  // date is formatted in the zone of the machine that runs the test, so an hour near midnight
  // could change the expected day.
  const date = new Date('2026-03-01T09:05+02:00');
  const labels = patient({ freePriorityFeatureExpiryDate: date });
  expect(about(labels, 'Funcție')).toEqual([
    'trophy toggle off: Funcție ambasador INACTIVĂ',
    'list ol green toggle on: Funcție prioritate gratuit ACTIVĂ (până la 01.03.2026)',
    'keyboard outline toggle off: Funcție caractere gratuită INACTIVĂ',
  ]);
  // The two free features are faint because the patient isn't an ambassador; the ambassador label
  // itself never is.
  expect(labels.filter(({ isFaint }) => isFaint)).toHaveLength(2);
  expect(about(patient({ isAmbassador: true, ambassadorActivationDate: date }), 'ambasador')).toEqual([
    'trophy green toggle on: Funcție ambasador ACTIVĂ (de la 01.03.2026)',
  ]);
});

// Compares the complete list, so a change in the order of labels fails here too. With an empty
// profile, the labels for status, withdrawal and IBAN are left out, while the others fall back to
// a placeholder or default.
test("the control panel shows which data is missing in a doctor's profile", () => {
  expect(doctor({}).map(read)).toEqual([
    'exchange',
    '"CI" red x',
    '"Avz." red x',
    '"Cert." red x',
    'file alternate outline "Niciun ctr. activ!"',
    'medkit close',
    'thumbs up outline "0.00%"',
    'clock outline "10-24 ore"',
    '(orange) compass outline "n/a"',
    '(orange) angle double up "n/a"',
    '(orange) dollar sign "B60→22 / F25→12 / V200→100 / VF180→90"',
  ]);
});

// Each case sets only the fields its label needs. The mean response time of 7,200,000 ms is
// exactly 2.00 hours and still counts as "<2 ore". In the price case only the base and follow-up
// prices are given, hence `as never`, and the video prices come from the defaults.
test.each<[string, Partial<DoctorProfile>, string, string]>([
  [
    'that a document awaits verification',
    { documents: { identityCard: { fileId: 'f' } } },
    'Carte',
    '"CI" yellow hourglass: Carte de identitate - în curs de verificare',
  ],
  [
    'that a document has expired',
    { documents: { identityCard: { fileId: 'f', verified: true, expiryDate: new Date(2020, 0, 1) } } },
    'Carte',
    '(orange) "CI" green check: Carte de identitate - verificat, expirat',
  ],
  [
    'a warning if an activated doctor has no contract',
    { verified: true },
    'contract',
    'file alternate outline "Niciun ctr. activ!" orange exclamation triangle: Doctorul nu are niciun contract activ!',
  ],
  [
    'that the active contract is not verified',
    { activeContractDocument: 'contractV2' },
    'Contract',
    'file alternate outline "Ctr. v2 | n/a" red x: Contractul activ Contract de colaborare v2 de tip n/a este NEVERIFICAT',
  ],
  [
    'that a doctor is offline',
    { status: 'orange' },
    'Statusul',
    'hospital outline orange circle: Statusul pe Kelvora este offline',
  ],
  [
    'that a practice is offline',
    { virtualPractice: { enabled: true } },
    'Cabinetul',
    'medkit red circle: Cabinetul virtual este offline',
  ],
  [
    'the usual response time',
    { badges: { fastResponses: { meanResponseTime: 7_200_000 } } },
    'Timpul',
    'clock outline "<2 ore": Timpul mediu de răspuns al doctorului: 2.00h => <2 ore',
  ],
  [
    "the doctor's own prices",
    { priceSettings: { basePrice: 80, baseFee: 30, followupPrice: 40, followupFee: 20 } as never },
    'Tarife',
    '(violet) orange dollar sign "B80→30 / F40→20 / V200→100 / VF180→90": Tarife și onorarii (suprascris): Base 80 → 30 / Followup 40 → 20 / Video 200 → 100 / Video Followup 180 → 90',
  ],
])('the labels of a doctor in the control panel show %s', (_state, profile, word, label) => {
  expect(about(doctor(profile), word)).toEqual([label]);
});

const paid = { amount: 500, committed: true, committedDate: new Date(2026, 1, 1) };
const pending = { amount: 1005, committed: false };
/**
 * By default the IBAN dates from 1 January, before the paid transfer of 1 February, so it raises
 * no notice. The final replacement cuts everything before the first quote, which removes colour
 * and icons.
 */
const withdrawal = (
  feeTransfers: DoctorProfile['feeTransfers'],
  contract: DoctorDocument = { contractType: 'PFA', IBANUpdatedAt: new Date(2026, 0, 1) },
) =>
  about(
    doctor({ feeTransfers, documents: { contractV3: contract }, activeContractDocument: 'contractV3' }),
    'retragerea',
    'IBAN',
  ).map((text) => text.replace(/^.*?"/, '"'));

test('administrators are warned if a doctor who withdraws fees has a missing or changed IBAN', () => {
  const asked = 'Doctorul a solicitat retragerea onorariilor';
  // Months count from 0, so this is 1 March, after the last paid transfer, and the notice is due.
  const IBANUpdatedAt = new Date(2026, 2, 1, 9, 5);
  expect(withdrawal([paid])).toEqual([]);
  expect(withdrawal([paid, { ...pending, amount: 300 }])).toEqual([`"300 lei": ${asked}`]);
  // A transfer counts as awaited only if `committed` is explicitly false; here it is missing.
  expect(withdrawal([paid, { amount: 5 }])).toEqual([]);
  expect(withdrawal([paid, pending])).toEqual([`"1,005 lei": ${asked}`]);
  expect(withdrawal([paid, pending], { contractType: 'Persoană fizică', IBANUpdatedAt })).toEqual([
    `"904 lei NET (1,005 lei BRUT)": ${asked}`,
    '"IBAN": IBAN-ul a fost actualizat dupa ultimul transfer la data de: 01.03.2026 @ 09:05!',
  ]);
  expect(withdrawal([pending], {})).toEqual([`"1,005 lei": ${asked}`, '"IBAN": Niciun IBAN setat!']);
});
