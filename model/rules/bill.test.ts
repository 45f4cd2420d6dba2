/*
 * Pins down prices in lei, from the price lines of a form or stored question, through reductions
 * and rounding, to the comparison of two bills. Small builders make partial records, so a case
 * names little more than what matters to it. The table goes through `questionLines` and
 * `calculateBill` and checks totals alone, while later tests look at single lines, practice codes
 * or `billChanges`.
 */
import { expect, test } from 'vitest';
import type { DoctorProfile } from '../records/doctor-profile';
import type { QuestionForm, SupportedMedicalTest } from '../records/question-form';
import { PriceTier1 } from '../tables/prices';
import { billChanges, practiceCode, practiceReduction, calculateBill, reducedPrice } from './bill';
import { PricingContext, questionLines, secondOpinionLines } from './price-lines';

const files = (count: number) => Array.from({ length: count }, (_, at) => ({ uuid: `${at}` }));
const chosen = (lei: number) =>
  ({ interpretation: { _id: `${lei}`, price: { ro: lei, en: lei / 5 } } }) as SupportedMedicalTest;
const segments = (count: number) => Array.from({ length: count }, (_, at) => ({ _id: `${at}` }));

const doctor = (profile: Partial<DoctorProfile> = {}) => ({ firstName: '', lastName: '', ...profile });
/**
 * Spreading `pricing` last lets a case replace the default doctor, even with `undefined`. `now` is
 * declared further down, which works because this function is first called when the tests run.
 */
const price = (form: Partial<QuestionForm>, pricing: Partial<PricingContext> = {}) =>
  calculateBill(questionLines(form, { doctorId: 'ana', doctor: doctor(), now, ...pricing })).total;

const now = new Date(2026, 2, 16, 12);
/**
 * Months count from 0, so this is 1 March, 15 days and two clock hours before `now`: late enough
 * for the conversation to expire if `conversationsExpire` is true.
 */
const parent = { _id: 'parent', updatedAt: new Date(2026, 2, 1, 10) };
const expired = { now, parent, conversationsExpire: true };
const skin = { doctor: doctor({ category: 'Dermatovenerologie' }) };
const images = { attachImage: true, files: files(2) };

// A plain question costs 60, and priority and each image add 10, so with two images the total is
// 60 + 10 + 20 = 90. For a dermatologist two images add 10 instead of 20, but not in a follow-up:
// 25 + 20 = 45. `preference` decides the specialty in the row without a doctor and is ignored
// where `ana` is chosen. Files without `attachImage` add nothing.
test.each<[string, number, Partial<QuestionForm>, Partial<PricingContext>?]>([
  ['a question', 60, {}],
  ['a question with priority and two images', 90, { priority: true, ...images }],
  ['a question with two images to a dermatologist', 70, images, skin],
  [
    'a question with two images to the first available dermatologist',
    70,
    { ...images, preference: 'Dermatovenerologie' },
    { doctorId: 'dynamic', doctor: undefined },
  ],
  [
    'a question with two images to a doctor who is not a dermatologist',
    80,
    { ...images, preference: 'Dermatovenerologie' },
  ],
  ['a follow-up with two images to a dermatologist', 45, { ...images, isFollowUp: true }, skin],
  ['a question without the paid option for images', 60, { files: files(2) }],
  ['a long question with a video', 90, { attachVideo: true, video: { uuid: 'v' }, extendedChars: true }],
  [
    'a question with extras that are temporarily free',
    60,
    { extendedChars: true, priority: true },
    {
      now,
      patient: {
        firstName: '',
        lastName: '',
        freeCharactersFeatureExpiryDate: new Date(2027, 0),
        freePriorityFeatureExpiryDate: new Date(2027, 0),
      },
    },
  ],
  ['a follow-up in an expired conversation', 60, { isFollowUp: true }, expired],
  [
    'with the expiry of conversations switched off, a follow-up after 15 days',
    25,
    { isFollowUp: true },
    { ...expired, conversationsExpire: false },
  ],
  [
    'like a new question, a follow-up to a question that was closed without payment',
    60,
    { isFollowUp: true },
    { parent: { ...parent, noAnswerNeeded: true } },
  ],
  [
    'a follow-up to a question that was closed after payment',
    25,
    { isFollowUp: true },
    { parent: { ...parent, noAnswerNeeded: true, transactions: [{ errorCode: 0 }] } },
  ],
  [
    'a video meeting with all extras',
    200,
    {
      isVideoMeeting: true,
      extendedChars: true,
      priority: true,
      ...images,
      medicalTestsInterpretation: true,
      medicalTests: [{ medicalTestType: chosen(50), medicalTestSubtype: null, files: [] }],
    },
  ],
  ['a follow-up video meeting', 180, { isVideoMeeting: true, isFollowUp: true }],
  [
    "on a doctor's own page with a flat price of 33 lei, even a long question with images",
    33,
    { isVirtualPractice: true, extendedChars: true, ...images },
    { doctor: doctor({ virtualPractice: { basePrice: 33, followupPrice: 0 } }) },
  ],
  [
    'a question to a doctor who answers for free',
    0,
    { priority: true, ...images },
    { doctor: doctor({ freeAnswer: true }) },
  ],
  ["a reply to the doctor's request for details", 0, { isFollowUp: true, isFreeClarification: true }],
])('%s costs %s lei', (_name, lei, form, pricing) => expect(price(form, pricing)).toBe(lei));

test('medical tests are charged per test, and scans such as X-ray or MRI per examined body part', () => {
  const entry = { medicalTestSubtype: null, files: [] };
  const imaging = {
    files: [],
    archive: [],
    uploadLink: '',
    uploadLinkInfo: '',
    uploadMode: 'upload' as const,
  };
  const form: Partial<QuestionForm> = {
    medicalTestsInterpretation: true,
    medicalTests: [
      { ...entry, medicalTestType: chosen(50) },
      { ...entry, medicalTestType: null },
    ],
    medicalImagisticsInterpretation: true,
    medicalImagistics: [
      { ...imaging, medicalImagisticType: chosen(29.9), medicalImagisticSubtype: segments(3) },
    ],
  };
  // The entry without a type adds nothing to the price but still counts, hence 50 for 2. The
  // single scan covers three body parts: 3 * 29.9 = 89.7. The order of the lines matters here too.
  expect(questionLines(form, { doctorId: 'auto', now })).toEqual([
    { item: 'question', price: 60 },
    { item: 'medicalTests', price: 50, count: 2 },
    { item: 'medicalImagistics', price: 89.7, count: 1 },
  ]);
});

test('discounted prices are rounded down to two decimals and never negative', () => {
  expect(reducedPrice(90, { value: 25, valueType: 'PERCENTAGE' })).toBe(67.5);
  // 33% of 99.99 is 32.9967, which leaves 66.9933 and is cut to 66.99.
  expect(reducedPrice(99.99, { value: 33, valueType: 'PERCENTAGE' })).toBe(66.99);
  expect(reducedPrice(1.1, { value: 0, valueType: 'FLAT' })).toBe(1.1);
  expect(reducedPrice(10, { value: 15, valueType: 'FLAT' })).toBe(0);
});

test('if a doctor has two discount codes with the same text, the active code is used', () => {
  const codes = [
    { code: 'VARA', discount: 0.2, active: false },
    { code: 'VARA', discount: 0.6, active: true },
    { code: 'IARNA', discount: 0.4, active: false },
  ];
  const practice = doctor({ virtualPractice: { discountCodes: codes } });
  // Both `VARA` entries match "vara", and the active one wins although it comes second. "Iarna"
  // finds an inactive code, so a result alone doesn't prove that the code is active.
  expect(['vara', 'Iarna', 'toamna'].map((text) => practiceCode(practice, text))).toEqual([
    codes[1],
    codes[2],
    undefined,
  ]);
});

test('a practice’s discount code is found if it was typed with spaces', () => {
  const code = { code: 'INIMA20', discount: 0.2, active: true };
  expect(practiceCode(doctor({ virtualPractice: { discountCodes: [code] } }), ' inima 20')).toBe(code);
});

test('a second opinion costs as much as a new question with the same extras', () => {
  const file = { uuid: 'a' };
  const question = {
    _id: 'Q',
    type: { priority: true, extendedChars: false },
    files: [file, file, file],
    video: file,
    medicalTests: [{ price: 50 }, { price: 70 }],
  };
  const own = { priceSettings: { ...PriceTier1, basePrice: 60 } };
  // The medical tests keep the prices stored in the question, 50 + 70 = 120, and the false
  // `extendedChars` produces no line at all.
  const lines = secondOpinionLines(question, { doctorId: 'ana', doctor: doctor(own), now });
  expect(lines).toEqual([
    { item: 'question', price: 60 },
    { item: 'priority', price: 10 },
    { item: 'images', price: 30, count: 3 },
    { item: 'video', price: 20 },
    { item: 'medicalTests', price: 120, count: 2 },
  ]);
});

test('if the price of a question changes before payment, the patient is shown the reason', () => {
  const lines = [
    { item: 'followUp', price: 25 },
    { item: 'priority', price: 0 },
  ] as const;
  const code = practiceReduction({ code: 'A20', discount: 0.2 });
  // Shortens each change to its item, with a leading "-" if it is gone. `isFree` is left out of
  // the comparison.
  const changes = (before: Parameters<typeof calculateBill>, after: Parameters<typeof calculateBill>) =>
    billChanges(calculateBill(...before), calculateBill(...after)).map(
      ({ item, isGone }) => `${isGone ? '-' : ''}${item}`,
    );
  expect(calculateBill(lines, code).total).toBe(20);
  expect(changes([lines, code], [lines, code])).toEqual([]);
  expect(changes([lines, code], [lines])).toEqual(['-practiceCode']);
  // The added `question` is not reported because `followUp` has gone. The missing `priority` line
  // had a price of 0, so its loss is no change.
  expect(changes([lines], [[{ item: 'question', price: 60 }]])).toEqual(['-followUp']);
  // A bill without lines means a free answer, which hides all other changes, here also the loss of
  // the code.
  expect(changes([lines, code], [[]])).toEqual(['freeAnswer']);
  expect(changes([[]], [lines])).toEqual(['-freeAnswer']);
  // Credits cover at most the price, so a balance of 30 or 25 takes off the same 25 lei. With a
  // balance of 10, as in the next check, the reduction shrinks and is reported.
  expect(changes([lines, { by: 'credits', credits: 30 }], [lines, { by: 'credits', credits: 25 }])).toEqual(
    [],
  );
  expect(changes([lines, { by: 'credits', credits: 30 }], [lines, { by: 'credits', credits: 10 }])).toEqual([
    'credits',
  ]);
});
