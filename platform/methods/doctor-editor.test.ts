/*
 * Checks which parts of a profile doctors can change themselves and which the platform keeps. Each
 * call of the helper creates another doctor on the shared platform, so the tests have separate
 * profiles but compete for the same practice user names. They save changes through the client and
 * then compare the stored record.
 */
import { expect, test } from 'vitest';
import type { DoctorProfileChange } from '../../model/contract/doctor-editor';
import type { DoctorProfile, VirtualPracticeSettings } from '../../model/records/doctor-profile';
import { signedIn, startPlatform } from '../ddp/test-client';

const platform = await startPlatform();

/**
 * Creates a doctor whose profile passes validation, so that a refused save is due to the change
 * being tested. The record is read again at each call of `profile`, which therefore shows the
 * state after a save.
 */
const doctor = async (profile: Partial<DoctorProfile> = {}) => {
  const doctorProfile: DoctorProfile = {
    firstName: 'Ana',
    lastName: 'Pop',
    location: 'Iași',
    titleCategory: 'Medic Primar',
    category: 'Urologie',
    status: 'green',
    profilePicture: '/profile-picture/1',
    ...profile,
  };
  const { client, record } = await signedIn(platform, { roles: ['doctor'], doctorProfile });
  return {
    save: (change: DoctorProfileChange) => client.call('updateDoctorProfile', change),
    profile: () => record().doctorProfile!,
    client,
  };
};

test('a doctor can change only the editable fields of the profile', async () => {
  const { save, profile } = await doctor({ about: 'Salut', phone: '0722123456' });
  // Fields that doctors may not edit, such as `verified` and `status`, are ignored without an
  // error, so the rest of the change is still saved.
  await save({
    about: null,
    category: 'Pediatrie',
    profilePicture: null,
    papers: [{ title: 'Studiu', authors: 'A. Pop' }],
    prefix: 'Ministrul Sănătății',
    status: 'red',
    verified: true,
    freeAnswer: true,
    feeTransfers: [{ amount: 1000 }],
    feedbacks: [{ visibleToAll: true }],
    activity: { helped: 1000 },
    priceSettings: {} as DoctorProfile['priceSettings'],
  });
  // The trip through JSON drops undefined fields, so the cleared `about` and picture disappear.
  // The index follows from the new category.
  expect(JSON.parse(JSON.stringify(profile()))).toEqual({
    firstName: 'Ana',
    lastName: 'Pop',
    location: 'Iași',
    phone: '0722123456',
    titleCategory: 'Medic Primar',
    category: 'Pediatrie',
    specialityIndex: 4,
    status: 'green',
    papers: [{ title: 'Studiu', authors: 'A. Pop' }],
  });
});

test("a verified doctor can't change the name and specialty", async () => {
  const { save, profile } = await doctor({ verified: true });
  // The locked name and category are skipped, while the location from the same change is saved.
  await save({ firstName: 'Maria', category: 'Pediatrie', location: 'Cluj-Napoca' });
  expect(profile()).toMatchObject({ firstName: 'Ana', category: 'Urologie', location: 'Cluj-Napoca' });

  const before = profile();
  // Each change is refused for one reason, such as a missing location, a wrong type, an unknown
  // field, a malformed phone or link, or a practice page that this doctor doesn't have.
  for (const change of [
    { location: null },
    { location: 5 as never },
    { papers: [7 as never] },
    { papers: [{ title: 'Studiu', price: 5 } as object] },
    { about: {} as never },
    { phone: '12' },
    { titlePrefix: 'Împărat' },
    { social: { linkedInUrl: 'javascript:alert(1)' } },
    { virtualPractice: { username: 'ana' } },
  ]) {
    await expect(save(change)).rejects.toThrow();
  }
  expect(profile()).toEqual(before);
  await expect((await doctor({ editProfileFreeze: true })).save({ about: 'Salut' })).rejects.toThrow();
});

test("a doctor who saves the practice page can't change the fields that only administrators set", async () => {
  const usages = [{}];
  const stored: VirtualPracticeSettings = {
    enabled: true,
    username: 'ana.pop',
    discountCodes: [{ code: 'USED', discount: 0.2, active: true, usages }],
  };
  const { save, profile, client } = await doctor({ virtualPractice: stored });
  const sent: VirtualPracticeSettings = {
    status: true,
    username: 'ana-pop',
    description: 'Bine ai venit!',
    basePrice: 50,
    followupPrice: 0,
    discountCodes: [
      { code: 'USED', discount: 0.4, active: false, usages: [] },
      { code: 'NEW', discount: 1, active: true, usages },
    ],
    remoteConsultation: {},
  };
  // Sending `enabled` at all gets the change refused, even though the other fields are valid.
  await expect(save({ virtualPractice: { ...sent, enabled: false } })).rejects.toThrow();
  await save({ virtualPractice: sent });
  const { remoteConsultation, ...settings } = profile().virtualPractice!;
  expect(remoteConsultation).toBeUndefined();
  // The used code keeps its stored uses although the doctor sent none, and the new code starts
  // without uses although the doctor sent some.
  expect(settings).toEqual({
    ...sent,
    remoteConsultation: undefined,
    enabled: true,
    discountCodes: [
      { code: 'USED', discount: 0.4, active: false, usages },
      { code: 'NEW', discount: 1, active: true, usages: [] },
    ],
  });

  // A doctor may give two discount codes the same name.
  const namesakes = [
    { code: 'TWICE', discount: 0.4, active: true, usages },
    { code: 'TWICE', discount: 1, active: false, usages: [] },
  ];
  // The stored codes are now USED, with one use, and NEW, with none. The first TWICE sends that
  // same use, so it counts as USED renamed and keeps the list. NEW can go because nobody used it.
  await save({ virtualPractice: { ...sent, discountCodes: namesakes } });
  expect(profile().virtualPractice!.discountCodes).toEqual(namesakes);

  const another = await doctor({ virtualPractice: { enabled: true } });
  // The name is taken for another doctor, but not for the one who holds it.
  expect(await another.client.call('virtualPracticeUsernameExists', 'ana-pop')).toBe(true);
  expect(await client.call('virtualPracticeUsernameExists', 'ana-pop')).toBe(false);
  await expect(another.save({ virtualPractice: sent })).rejects.toThrow('folosit deja');
  // These fail because a used code is removed, the user name has a capital, and the price is above
  // the maximum.
  for (const change of [{ discountCodes: [] }, { username: 'Ana' }, { basePrice: 501 }]) {
    await expect(save({ virtualPractice: { ...sent, ...change } })).rejects.toThrow();
  }

  const offered = { phoneCall: { enabled: true, price: 80, duration: 20 } };
  const third = await doctor({ virtualPractice: { enabled: true, remoteConsultation: offered } });
  // When the form leaves out remote consultations, the stored offer must survive.
  await third.save({ virtualPractice: { ...sent, username: 'maria', remoteConsultation: undefined } });
  expect(third.profile().virtualPractice!.remoteConsultation).toMatchObject(offered);
});
