/*
 * Runs the discount code methods as patients, doctors and administrators on one platform whose
 * clock the tests control. Codes stay in the shared data from one test to the next, so a new
 * advertising code needs a name not used before. Where an answer says too little, the tests read
 * the stored codes directly.
 */
import { expect, test } from 'vitest';
import type { MarketingCodeForm } from '../../model/contract/discount-codes';
import { DAY } from '../../model/tables/durations';
import { signedIn, startPlatform } from '../ddp/test-client';

/**
 * The platform asks for the time through a function, so assigning a new date here moves its clock.
 * The first test leaves it three days ahead for the tests that follow.
 */
let now = new Date('2026-03-02T10:00:00Z');

const platform = await startPlatform({ now: () => now });

const person = { firstName: 'Ioana', lastName: 'Pop' };

test('a gift code for a free question works only for the chosen patient and doctor', async () => {
  const patient = await signedIn(platform, { roles: ['patient'], patientProfile: person });
  const other = await signedIn(platform, { roles: ['patient'], patientProfile: person });
  const admin = await signedIn(platform, { roles: ['admin'], adminProfile: person });
  const { _id: doctorId } = platform.data.users.insert({ roles: ['doctor'], doctorProfile: person });

  const codeId = await admin.client.call(
    'generateFreeQuestionCode',
    ...([patient._id, admin._id, doctorId, 'BASE', 3] as const),
  );
  const { code } = (await admin.client.call('getCodeById', codeId))!;
  const canUse = ({ client }: typeof patient, doctor = doctorId, isFollowUp = false) =>
    client.call('canUseCode', code!, '', doctor, isFollowUp, 90);
  expect(await canUse(patient)).toBe(true);
  expect(await patient.client.call('getNewPrice', code!, 90)).toBe(0);
  // Each attempt breaks one condition of the code: another patient, no chosen doctor, and a
  // follow-up instead of a base question.
  expect([await canUse(other), await canUse(patient, 'auto'), await canUse(patient, doctorId, true)]).toEqual(
    [false, false, false],
  );
  // The code was made for 3 days and the clock stood still until now, so this is the exact moment
  // of expiry, when the code must already be refused.
  now = new Date(now.getTime() + 3 * DAY);
  expect(await canUse(patient)).toBe(false);
  // The patient exists and the other values may be empty, so it is the caller's role that gets
  // this refused.
  await expect(
    patient.client.call('generateFreeQuestionCode', patient._id, patient._id, null, null, null),
  ).rejects.toBeDefined();
});

test('a new advertising code can be used only once unless the administrator sets another limit', async () => {
  const admin = await signedIn(platform, { roles: ['admin'], adminProfile: person });
  const form: MarketingCodeForm = {
    discountType: 'MARKETING',
    code: 'vara',
    noDaysAvailable: null,
    targetQuestionType: null,
    ownerId: admin._id,
    valueType: 'PERCENTAGE',
    value: 20,
    usageLimitGlobal: null,
    usageLimitPerUser: null,
  };
  const generate = (change: Partial<MarketingCodeForm>) =>
    admin.client.call('generateMarketingCode', { ...form, ...change });
  const codeId = await generate({});
  // The name is stored in capitals, and the limit that the form left null becomes 1.
  expect(platform.data.codes.get(codeId)).toMatchObject({
    ...{ code: 'VARA', active: true, ownerName: 'Ioana Pop', usageLimitGlobal: 1 },
  });
  expect(await admin.client.call('codeExists', 'Vara')).toBe(true);
  // With 0 days, the code expires today.
  const today = await generate({ code: 'AZI', noDaysAvailable: 0 });
  expect(platform.data.codes.get(today)!.expiresAt!.getTime() - now.getTime()).toBeLessThan(DAY);
  // In order: a name already in use, a percentage above 100, a limit that isn't whole, a blank
  // name and a missing value.
  for (const change of [
    {},
    { code: 'IARNA', value: 110 },
    { code: 'PRIMAVARA', usageLimitGlobal: 1.5 },
    { code: ' ' },
    { code: 'TOAMNA', value: null },
  ]) {
    await expect(generate(change)).rejects.toBeDefined();
  }
  // The limit of 100 holds only for percentages, so a flat 110 is accepted. The search then finds
  // the code without its diacritics or capitals.
  await generate({ code: 'Primăvara -20%', value: 110, valueType: 'FLAT' });
  expect(await admin.client.call('codesCount', 'MARKETING', 'primavara -20%', 'true')).toBe(1);
});

test('a doctor sees the names of invited patients only as they wrote them in their questions', async () => {
  const doctor = await signedIn(platform, {
    roles: ['doctor'],
    doctorProfile: { ...person, verified: true },
  });
  const { _id: userId } = platform.data.users.insert({ roles: ['patient'], patientProfile: person });
  const useOf = (nickname?: string) => ({
    userId,
    questionId: platform.data.questions.insert({ owner: userId, patientDetails: { nickname } })._id,
    usedAt: now,
  });
  await doctor.client.call('generateDoctorReferralCode', doctor._id);
  const { _id: codeId } = platform.data.codes.findOne(({ ownerId }) => ownerId === doctor._id)!;
  // The uses are written straight to the table, so the test needs no real purchases. The patient's
  // profile says Ioana, which must not appear in the answer.
  platform.data.codes.update(codeId, { usages: [useOf('Lia Rusu'), useOf()] });
  expect(await doctor.client.call('getDoctorReferrals', doctor._id)).toMatchObject([
    { nickname: 'Lia' },
    { nickname: 'anonim' },
  ]);
});
