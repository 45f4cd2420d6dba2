import { FormArray, FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { phoneNumber, wholeNumber } from '@app/kit/form/form-rules';
import type { DoctorProfileChange } from '@model/contract/doctor-editor';
import { isEqual } from '@model/ddp/ejson';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { PictureReference } from '@model/records/picture';
import { mergeChanges } from '@model/rules/three-way-merge';
import { pick } from '@model/rules/pick';
import { LinkedinRegex, WebsiteRegex } from '@model/tables/limits';
import { DoctorCategories } from '@model/tables/specialties';
import { CareerList, careerLists, EntryList, rulesOf } from './career-lists';

const { required, maxLength, pattern } = Validators;

const MAX_YEARS_OF_EXPERIENCE = 100;

/** The platform has checked them: only the staff changes them from then on. */
const lockedOnceVerified = ['firstName', 'lastName', 'titleCategory', 'category'] as const;

/** Part of the record that is sent, though nothing here edits them. */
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
const control = (value: Text, ...rules: ValidatorFn[]) => new FormControl<Text>(value ?? null, rules);

export type CareerEntry = FormGroup<Record<string, FormControl<Text>>>;

/** An entry of a list, with its stored values or empty. */
export function careerEntry({ fields, unseen = [] }: EntryList, stored: object = {}): CareerEntry {
  const valueOf = (name: string) => (stored as Record<string, Text>)[name];
  return new FormGroup(
    Object.fromEntries([
      ...fields.map((field) => [field.name, control(valueOf(field.name), ...rulesOf(field))]),
      ...unseen.map((name) => [name, control(valueOf(name))]),
    ]) as Record<string, FormControl<Text>>,
  );
}

/** What doctors edit of their public profile. */
export function profileForm(profile: Partial<DoctorProfile>) {
  const { profilePicture = null, summary, social, verified } = profile;
  const form = new FormGroup({
    firstName: control(profile.firstName, required, maxLength(25)),
    lastName: control(profile.lastName, required, maxLength(25)),
    profilePicture: new FormControl<PictureReference | null>(profilePicture),
    location: control(profile.location, required, maxLength(50)),
    phone: control(profile.phone, phoneNumber),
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
  if (verified) lockChecked(form, profile);
  return form;
}
export type ProfileForm = ReturnType<typeof profileForm>;

/** Shows what the platform has checked, for reading alone. */
export function lockChecked({ controls }: ProfileForm, profile: Partial<DoctorProfile>): void {
  for (const name of lockedOnceVerified) {
    controls[name].setValue(profile[name] ?? null);
    controls[name].disable();
  }
}

const shown = (profile: Partial<DoctorProfile>) => [!!profile.verified, profileForm(profile).getRawValue()];

/** Whether the form is the same for both. */
export const showAlike = (one: Partial<DoctorProfile>, other: Partial<DoctorProfile>): boolean =>
  isEqual(shown(one), shown(other));

const isFilled = (entry: object): boolean => Object.values(entry).some(Boolean);

/**
 * The record that is saved, without empty entries and what the platform has checked: what the doctor has changed since
 * the form was filled from `filled`. All else goes out as it is stored by now, perhaps from another device.
 */
export function profileIn(
  form: ProfileForm,
  filled: Partial<DoctorProfile>,
  live: DoctorProfile,
  own = true,
): DoctorProfileChange {
  const [now, before, latest] = [
    form.getRawValue(),
    profileForm(filled).getRawValue(),
    profileForm(live).getRawValue(),
  ];
  const merged = own ? mergeChanges(now, before, latest) : latest;
  const { experience, lists, social, ...edited } = merged;
  const change = {
    ...pick(live, unedited),
    ...edited,
    social,
    summary: { ...live.summary, experience },
    ...Object.fromEntries(Object.entries(lists).map(([name, entries]) => [name, entries.filter(isFilled)])),
  } as DoctorProfileChange;
  if (live.verified) lockedOnceVerified.forEach((name) => delete change[name]);
  return { ...change, specialityIndex: DoctorCategories.indexOf(change.category ?? '') };
}
