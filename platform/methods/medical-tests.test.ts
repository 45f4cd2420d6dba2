/*
 * Tests the catalogue of medical tests and the doctors' choices from it, by method calls on a
 * started platform. newTest builds an entry with one subtype, one interpretation and one variant
 * that has two interpretations of its own, and returns a function that reads the entry again. The
 * first test edits each part and then sends invalid changes, which must leave the catalogue as it
 * was. The second follows one doctor from normal prices to a special variant.
 */
import { expect, test } from 'vitest';
import type { MedicalTest } from '../../model/records/medical-test';
import { SupportedInterpretationTypes } from '../../model/tables/interpretations';
import { signedIn, startPlatform } from '../ddp/test-client';

const platform = await startPlatform();
const { client: admin } = await signedIn(platform, { roles: ['admin'] });

/**
 * Takes names from the supported types, because other names are refused when an interpretation is
 * added.
 */
const [report, images] = SupportedInterpretationTypes.map(({ name }) => name);
/**
 * For example, price(50) is { ro: 50, en: 10 }.
 */
const price = (lei: number) => ({ ro: lei, en: lei / 5 });
const name = (ro: string) => ({ ro, en: ro });
const refusal = expect.objectContaining({ error: 400 });
const forbidden = expect.objectContaining({ error: 403 });

async function newTest(called: string): Promise<() => MedicalTest> {
  await admin.call('addMedicalTestType', name(called));
  // Looks up the Romanian name at each call, so the result is always current, and a renamed test
  // is no longer found under its old name.
  const found = () => platform.data.medicalTests.findOne((record) => record.name!.ro === called)!;
  const { _id } = found();
  await admin.call('addMedicalTestSubtype', _id, name('Torace'));
  await admin.call('addMedicalTestInterpretationType', _id, report!, price(50), 20);
  await admin.call('addMedicalTestVariant', _id, 'Second opinion');
  await admin.call('addMedicalTestInterpretationTypeOnVariant', _id, 0, report!, price(70), 30);
  await admin.call('addMedicalTestInterpretationTypeOnVariant', _id, 0, images!, price(150), 70);
  return found;
}

const doctor = () =>
  signedIn(platform, { roles: ['doctor'], doctorProfile: { firstName: 'Ana', lastName: 'Pop' } });

test('administrators can edit the catalogue of medical tests, and invalid entries are refused', async () => {
  const found = await newTest('CT');
  const { _id, interpretation } = found();
  await admin.call('editMedicalTestType', _id, name('CT scan'));
  // The first test was renamed just before, so this second 'CT' is the one that found() returns
  // from here on.
  await admin.call('addMedicalTestType', name('CT'));
  await admin.call('editMedicalTestSubtype', _id, 0, name('Cap'));
  // A negative fee is valid, and 7 lei give an English price of 1.4.
  await admin.call('editMedicalTestInterpretationType', _id, 0, price(7), -1);
  await admin.call('editMedicalTestInterpretationTypeOnVariant', _id, 0, 1, price(1000), 0);
  await admin.call('editMedicalTestVariant', _id, 0, 'Altfel');
  // The interpretation keeps its _id through the edit, which matters because doctors' profiles
  // refer to it by that id.
  expect(platform.data.medicalTests.get(_id)).toMatchObject({
    index: 0,
    name: name('CT scan'),
    subtypes: [{ index: 0, name: name('Cap') }],
    interpretation: [{ _id: interpretation![0]!._id, name: report, price: { ro: 7, en: 1.4 }, fee: -1 }],
    variants: [{ name: 'Altfel', interpretation: [{ name: report }, { price: price(1000), fee: 0 }] }],
  });
  // The highest index so far was 0, so the new test gets 1. Its empty lists show that the edits
  // above didn't reach it.
  expect(found()).toMatchObject({ index: 1, subtypes: [], interpretation: [] });

  // Compared with the catalogue at the end, to show that refused calls stored nothing.
  const before = platform.data.medicalTests.find();
  // In order: a type that is already there, an unsupported type, a price of 1000.5 where 1000 was
  // accepted, a missing subtype, a missing variant, an unknown test and a name of 51 characters.
  const refusals: Promise<unknown>[] = [
    admin.call('addMedicalTestInterpretationType', _id, report!, price(50), 20),
    admin.call('addMedicalTestInterpretationType', _id, name('Altceva'), price(50), 20),
    admin.call('addMedicalTestInterpretationType', _id, images!, price(1000.5), 20),
    admin.call('editMedicalTestSubtype', _id, 1, name('Cap')),
    admin.call('editMedicalTestVariant', _id, 1, 'Cap'),
    admin.call('editMedicalTestType', 'nothing', name('Cap')),
    admin.call('addMedicalTestType', name('x'.repeat(51))),
  ];
  for (const call of refusals) await expect(call).rejects.toEqual(refusal);
  const { client } = await doctor();
  await expect(client.call('addMedicalTestType', name('Al meu'))).rejects.toEqual(forbidden);
  expect(platform.data.medicalTests.find()).toEqual(before);
});

test('only an administrator can decide which doctors charge special prices for a medical test', async () => {
  const found = await newTest('RMN');
  const { _id, interpretation, subtypes, variants } = found();
  const variant = variants![0]!;
  const { client, record } = await doctor();
  const doctorId = record()._id;
  const ids = (items: { _id: string }[] = []) => items.map((item) => item._id);
  // Contains an unknown interpretation id on purpose, which should be dropped when the entry is
  // saved.
  const plain = {
    medicalTestTypeId: _id,
    variant: null,
    interpretationTypeIds: [...ids(interpretation), 'unknown'],
    medicalTestSubtypeIds: ids(subtypes),
  };
  const special = {
    ...plain,
    variant: variant._id,
    interpretationTypeIds: ids(variant.interpretation),
  };
  // The doctor isn't on the variant's list yet, so asking for its prices is refused.
  await expect(client.call('addMedicalTest', doctorId, special)).rejects.toEqual(refusal);
  await client.call('addMedicalTest', doctorId, plain);
  // A doctor can have only one entry for each medical test.
  await expect(client.call('addMedicalTest', doctorId, plain)).rejects.toEqual(refusal);
  // The stored form has '' in place of null and no longer has the unknown id.
  const stored = { ...plain, variant: '', interpretationTypeIds: ids(interpretation) };
  expect(record().doctorProfile!.medicalTests).toEqual([stored]);

  // An administrator may give the doctor the variant even before the doctor is on its list.
  await admin.call('editMedicalTest', doctorId, special);
  await admin.call('setDoctorsOnMedicalTestVariant', _id, 0, [doctorId]);
  expect(found().variants![0]!.doctorsList).toEqual([doctorId]);
  // Once on the list, the doctor can save the special entry, but can no longer go back to the
  // normal prices.
  await client.call('editMedicalTest', doctorId, special);
  await expect(client.call('editMedicalTest', doctorId, plain)).rejects.toEqual(refusal);
  expect(record().doctorProfile!.medicalTests).toEqual([special]);

  await admin.call('addMedicalTestVariant', _id, 'Alta');
  // The doctor already belongs to variant 0 of this test, so variant 1 can't take the same doctor.
  await expect(admin.call('setDoctorsOnMedicalTestVariant', _id, 1, [doctorId])).rejects.toEqual(refusal);
  const other = await doctor();
  await expect(other.client.call('removeMedicalTest', doctorId, _id)).rejects.toEqual(forbidden);
  await client.call('removeMedicalTest', doctorId, _id);
  expect(record().doctorProfile!.medicalTests).toEqual([]);
});
