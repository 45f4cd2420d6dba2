/*
 * Tests how the profile form is filled, locked and turned back into a profile to save, and which
 * changes make two profiles differ in the form.
 */
import type { DoctorProfile } from '@model/records/doctor-profile';
import { haveSameForm, lockVerifiedFields, profileForm, profileToSave } from './profile-form';

const ana: DoctorProfile = {
  firstName: 'Ana',
  lastName: 'Pop',
  location: 'Iași',
  titleCategory: 'Medic Primar',
  category: 'Medicină internă',
};

it("after a doctor's verification, the form saves no changes to the name, title and specialty", () => {
  const form = profileForm(ana);
  form.patchValue({ firstName: 'Anca', location: 'Cluj-Napoca' });
  expect(profileToSave(form, ana, ana)).toMatchObject({
    firstName: 'Anca',
    category: 'Medicină internă',
    location: 'Cluj-Napoca',
    specialityIndex: 0,
  });

  // The doctor is verified while the form holds unsaved edits. Locking replaces Anca with the
  // stored Ana, but the new location stays.
  const checked = { ...ana, verified: true };
  lockVerifiedFields(form, checked);
  expect(form.controls.firstName).toMatchObject({ value: 'Ana', disabled: true });
  const sent = profileToSave(form, ana, checked);
  // The index was 0 before. Now the category is left out of the result, so no index is found.
  expect(sent).toMatchObject({ location: 'Cluj-Napoca', specialityIndex: -1 });
  for (const name of ['firstName', 'lastName', 'titleCategory', 'category']) {
    expect(sent).not.toHaveProperty(name);
  }
});

it("a doctor's profile counts as unchanged if only data outside the form has changed", () => {
  expect(haveSameForm(ana, { ...ana, status: 'green', unreadNewsCount: 2 })).toBe(true);
  // The last change, verified, has no field of its own, but it counts because it locks other
  // fields.
  for (const change of [{ phone: '0740 000 001' }, { papers: [{ title: 'Studiu' }] }, { verified: true }]) {
    expect(haveSameForm(ana, { ...ana, ...change }), JSON.stringify(change)).toBe(false);
  }
});
