import { AbstractControl, FormArray, FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import type {
  RemoteConsultationOption,
  VirtualPracticeDiscountCode,
  VirtualPracticeSettings,
} from '@model/records/doctor-profile';
import { newId } from '@model/rules/new-id';
import { mergeChanges } from '@model/rules/three-way-merge';
import {
  MAX_PRACTICE_PRICE,
  MAX_CONSULTATION_MINUTES,
  PRACTICE_USERNAME,
  MIN_CONSULTATION_MINUTES,
  MIN_DISCOUNT_CODE_LENGTH,
  MIN_PRACTICE_USERNAME_LENGTH,
} from '@model/tables/practice';

const { required, min, max, minLength, pattern } = Validators;

const switchControl = (value = false) => new FormControl(value, { nonNullable: true });
const priceControl = (value: number | null = null) =>
  new FormControl(value, [required, min(0), max(MAX_PRACTICE_PRICE)]);

/** Phone or video consultations. While they are off, their price and length need not be right. */
function consultationForm({ enabled, price, duration }: RemoteConsultationOption = {}) {
  const numbers = {
    price: priceControl(price),
    duration: new FormControl(duration ?? null, [
      min(MIN_CONSULTATION_MINUTES),
      max(MAX_CONSULTATION_MINUTES),
    ]),
  };
  const isOn = switchControl(enabled);
  const follow = () =>
    Object.values(numbers).forEach((control) => (isOn.value ? control.enable() : control.disable()));
  follow();
  isOn.valueChanges.subscribe(follow);
  return new FormGroup({ enabled: isOn, ...numbers });
}

/** The stored codes with what tells them apart in the form, since two may have one name. */
const identified = (codes: readonly VirtualPracticeDiscountCode[] = []) =>
  codes.map((code, at) => {
    const namesakes = codes.slice(0, at).filter((other) => other.code === code.code).length;
    return { ...code, id: `${code.code}-${namesakes}` };
  });

/** A row of the discount codes. What is switched off can't be changed. */
export function discountCodeForm({
  id = newId(),
  code,
  discount,
  active = true,
}: Partial<VirtualPracticeDiscountCode & { id: string }> = {}) {
  const form = new FormGroup({
    discount: new FormControl(discount ?? null, required),
    code: textControl([required, minLength(MIN_DISCOUNT_CODE_LENGTH), pattern(/^[a-zA-Z0-9]*$/)], code),
    active: switchControl(active),
    id: textControl([], id),
  });
  if (!active) toggleDiscountCode(form, false);
  return form;
}
export type DiscountCodeForm = ReturnType<typeof discountCodeForm>;

export function toggleDiscountCode({ controls }: DiscountCodeForm, isActive: boolean): void {
  controls.active.setValue(isActive);
  for (const control of [controls.discount, controls.code]) {
    if (isActive) control.enable();
    else control.disable();
  }
}

/** Each active code once, or patients get the discount of its first row. Error key `codeExists`: the second row's id. */
const uniqueCodes: ValidatorFn = ({ value: rows }: AbstractControl<Partial<Codes[number]>[]>) => {
  // The value of a row that is switched off lacks its code.
  const codes = rows.map(({ code }) => code?.toUpperCase());
  const second = rows.find((_, at) => codes[at] && codes.indexOf(codes[at]) < at);
  return second ? { codeExists: second.id } : null;
};

/** What a doctor decides of the practice page. */
export function practiceForm(practice: VirtualPracticeSettings = {}) {
  const { status, username, description, basePrice, followupPrice, discountCodes = [] } = practice;
  const { phoneCall, videoCall } = practice.remoteConsultation ?? {};
  const codes = identified(discountCodes).map(discountCodeForm);
  // An old one that is wrong says so at once, also when it is switched on again; a new one once it was touched.
  codes.filter(({ invalid, value }) => invalid || !value.active).forEach((code) => code.markAllAsTouched());
  return new FormGroup({
    status: switchControl(status),
    username: textControl(
      [required, pattern(PRACTICE_USERNAME), minLength(MIN_PRACTICE_USERNAME_LENGTH)],
      username,
    ),
    description: textControl(required, description),
    basePrice: priceControl(basePrice),
    followupPrice: priceControl(followupPrice),
    discountCodes: new FormArray(codes, uniqueCodes),
    remoteConsultation: new FormGroup({
      phoneCall: consultationForm(phoneCall),
      videoCall: consultationForm(videoCall),
    }),
  });
}
export type PracticeForm = ReturnType<typeof practiceForm>;

/**
 * What the server is to store: what the doctor has changed since the form was filled from `filled`. All else stays as it
 * is stored by now, perhaps from another device.
 */
export function practiceIn(
  form: PracticeForm,
  filled: VirtualPracticeSettings = {},
  stored: VirtualPracticeSettings = {},
  isEdited = true,
): VirtualPracticeSettings {
  if (!isEdited) return practiceIn(practiceForm(stored), stored, stored);
  const [edited, before, latest] = [form, practiceForm(filled), practiceForm(stored)].map((each) =>
    each.getRawValue(),
  ) as [PracticeValue, PracticeValue, PracticeValue];
  const { basePrice, followupPrice, remoteConsultation, ...texts } = mergeChanges(edited, before, latest);
  const [own, old, present] = [edited, before, latest].map(({ discountCodes }) => discountCodes);
  return {
    ...texts,
    basePrice: basePrice!,
    followupPrice: followupPrice!,
    discountCodes: codesIn(own!, old!, present!, stored).map(({ id, code, discount, active }) => ({
      code: code.toUpperCase(),
      discount: discount!,
      active,
      usages: usagesOf(id, stored),
    })),
    ...(stored.remoteConsultation && { remoteConsultation }),
  };
}

type PracticeValue = ReturnType<PracticeForm['getRawValue']>;
type Codes = PracticeValue['discountCodes'];

/** Codes that another device has added come along, and those that it has removed go. */
function codesIn(edited: Codes, before: Codes, latest: Codes, stored: VirtualPracticeSettings): Codes {
  const like = (codes: Codes, { id }: Codes[number]) => codes.find((code) => code.id === id);
  const kept = latest.flatMap((code) => {
    const [own, old] = [like(edited, code), like(before, code)];
    if (!old) return code;
    if (own) return mergeChanges(own, old, code);
    // Removed here, and used by a patient meanwhile: used codes are only switched off.
    return usagesOf(code.id, stored).length ? { ...code, active: false } : [];
  });
  // One that was added here is there already if the answer to the last save got lost.
  const isThere = ({ code }: Codes[number]) =>
    latest.some((other) => !like(before, other) && other.code === code.toUpperCase());
  return [...kept, ...edited.filter((code) => !like(before, code) && !isThere(code))];
}

/** Who has used a code, the live record knows. */
export const usagesOf = (codeId: string, { discountCodes }: VirtualPracticeSettings = {}): unknown[] =>
  identified(discountCodes).find(({ id }) => id === codeId)?.usages ?? [];
