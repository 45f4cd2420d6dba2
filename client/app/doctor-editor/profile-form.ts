/*
 * Converts a doctor's profile into a form and the form back into the data to save. For saving, the
 * form, the profile it was filled from and the latest stored profile are brought into the same
 * shape and merged, so that edits don't undo changes stored in the meantime. Once a doctor is
 * verified, four fields are locked in the form and also left out of the saved data. The same
 * conversion is used to tell whether two profiles look alike in the form.
 */
import { FormArray, FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { phoneNumber, wholeNumber } from '@app/kit/form/form-rules';
import type { DoctorProfileChange } from '@model/contract/doctor-editor';
import { isEqual } from '@model/ddp/ejson';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { PictureReference } from '@model/records/picture';
import { normalizePhone } from '@model/rules/normalize-phone';
import { mergeChanges } from '@model/rules/three-way-merge';
import { pick } from '@model/rules/pick';
import { LinkedinRegex, WebsiteRegex } from '@model/tables/limits';
import { DoctorCategories } from '@model/tables/specialties';
import { CareerList, careerLists, EntryList, rulesOf } from './career-lists';

const { required, maxLength, pattern } = Validators;

const MAX_YEARS_OF_EXPERIENCE = 100;

/** After a doctor's verification, only administrators can change these fields. */
const lockedOnceVerified = ['firstName', 'lastName', 'titleCategory', 'category'] as const;

/** Fields that are saved with the profile, but can't be edited in the form. */
const unedited = [
  'prefix',
  'feedbacks',
  'verified',
  'activity',
  'status',
  'feeTransfers',
  'freeAnswer',
] as const;

type Text = string | number | null | undefined;
/**
 * Missing values become null, so an absent field and a null field give equal form values. A 0 is
 * kept.
 */
const control = (value: Text, ...rules: ValidatorFn[]) => new FormControl<Text>(value ?? null, rules);

export type CareerEntry = FormGroup<Record<string, FormControl<Text>>>;

/**
 * The unseen names get controls without rules. A save rebuilds the entries from the form's raw
 * values, so without these controls the stored values of those names would be lost.
 */
export function careerEntry({ fields, unseen = [] }: EntryList, stored: object = {}): CareerEntry {
  const valueOf = (name: string) => (stored as Record<string, Text>)[name];
  return new FormGroup(
    Object.fromEntries([
      ...fields.map((field) => [field.name, control(valueOf(field.name), ...rulesOf(field))]),
      ...unseen.map((name) => [name, control(valueOf(name))]),
    ]) as Record<string, FormControl<Text>>,
  );
}

export function profileForm(profile: Partial<DoctorProfile>) {
  const { profilePicture = null, summary, social, verified } = profile;
  const form = new FormGroup({
    firstName: control(profile.firstName, required, maxLength(25)),
    lastName: control(profile.lastName, required, maxLength(25)),
    profilePicture: new FormControl<PictureReference | null>(profilePicture),
    location: control(profile.location, required, maxLength(50)),
    phone: control(profile.phone && normalizePhone(profile.phone), phoneNumber),
    titleCategory: control(profile.titleCategory, required),
    titlePrefix: control(profile.titlePrefix),
    category: control(profile.category, required),
    supraCategory: control(profile.supraCategory, maxLength(100)),
    experience: control(summary?.experience, wholeNumber(MAX_YEARS_OF_EXPERIENCE)),
    about: control(profile.about, maxLength(1000)),
    social: new FormGroup({
      linkedInUrl: control(social?.linkedInUrl, maxLength(100), pattern(LinkedinRegex)),
      personalWebsiteUrl: control(social?.personalWebsiteUrl, maxLength(100), pattern(WebsiteRegex)),
    }),
    lists: new FormGroup(
      Object.fromEntries(
        careerLists.map((list) => [
          list.name,
          new FormArray((profile[list.name] ?? []).map((entry) => careerEntry(list, entry))),
        ]),
      ) as Record<CareerList['name'], FormArray<CareerEntry>>,
    ),
  });
  if (verified) lockVerifiedFields(form, profile);
  return form;
}
export type ProfileForm = ReturnType<typeof profileForm>;

/** Disables the fields that only administrators can change, and resets them to the stored values. */
export function lockVerifiedFields({ controls }: ProfileForm, profile: Partial<DoctorProfile>): void {
  for (const name of lockedOnceVerified) {
    // Disabling alone isn't enough: a disabled control is left out of form.value and of
    // validation, but getRawValue() still returns it. An unsaved name would therefore stay in the
    // raw values if it weren't reset.
    controls[name].setValue(profile[name] ?? null);
    controls[name].disable();
  }
}

/**
 * Going through the form limits the comparison to what the form holds, and makes null equal to
 * undefined and phone numbers equal if they normalize alike. The verified flag is added because
 * raw values don't show whether fields are disabled.
 */
const shown = (profile: Partial<DoctorProfile>) => [!!profile.verified, profileForm(profile).getRawValue()];

export const haveSameForm = (one: Partial<DoctorProfile>, other: Partial<DoctorProfile>): boolean =>
  isEqual(shown(one), shown(other));

/**
 * One truthy value is enough, including the value of an unseen field. For example, { title: null }
 * isn't filled.
 */
const isFilled = (entry: object): boolean => Object.values(entry).some(Boolean);

/** Returns the profile to save. If `withEdits` is true, the doctor's changes replace the stored values. */
export function profileToSave(
  form: ProfileForm,
  filled: Partial<DoctorProfile>,
  stored: DoctorProfile,
  withEdits = true,
): DoctorProfileChange {
  // All three pass through a form, so they differ only where the data differs, not in missing
  // fields or the spelling of a phone number. Example: if the form has Cluj-Napoca and both
  // profiles have Iași, the merge yields Cluj-Napoca.
  const [now, before, latest] = [
    form.getRawValue(),
    profileForm(filled).getRawValue(),
    profileForm(stored).getRawValue(),
  ];
  const merged = withEdits ? mergeChanges(now, before, latest) : latest;
  const { experience, lists, social, ...edited } = merged;
  // Fields that can't be edited are taken from the latest stored profile, not from the one that
  // filled the form, so newer values aren't overwritten. The rest of the summary is kept for the
  // same reason. The career lists move from their group to the top level, without entries that
  // were left blank.
  const change = {
    ...pick(stored, unedited),
    ...edited,
    social,
    summary: { ...stored.summary, experience },
    ...Object.fromEntries(Object.entries(lists).map(([name, entries]) => [name, entries.filter(isFilled)])),
  } as DoctorProfileChange;
  // This checks the stored profile and not the form, so it also works if the doctor was verified
  // after the form was filled. The object was built above, so deleting from it doesn't touch the
  // stored profile.
  if (stored.verified) lockedOnceVerified.forEach((name) => delete change[name]);
  // This must come after the deletion: a verified doctor has no category here and gets -1. A
  // category that isn't in the table also gives -1.
  return { ...change, specialityIndex: DoctorCategories.indexOf(change.category ?? '') };
}
