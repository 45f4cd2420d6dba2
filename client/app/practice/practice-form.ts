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

/** Creates the form for phone or video consultations. Validates the price and duration only while enabled. */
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

/** Adds an id to each stored discount code, because two codes may be equal. */
const withIds = (codes: readonly VirtualPracticeDiscountCode[] = []) =>
  codes.map((code, at) => {
    const namesakes = codes.slice(0, at).filter((other) => other.code === code.code).length;
    return { ...code, id: `${code.code}-${namesakes}` };
  });

/** Creates the form for a discount code. Only active codes can be edited. */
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

/** Rejects equal discount codes, but only after the doctor has edited the codes. */
const uniqueCodes: ValidatorFn = ({ dirty, value: rows }: AbstractControl<Partial<Codes[number]>[]>) => {
  if (!dirty) return null;
  // Inactive codes are missing here, because their fields are disabled.
  const codes = rows.map(({ code }) => code?.toUpperCase());
  const second = rows.find((_, at) => codes[at] && codes.indexOf(codes[at]) < at);
  return second ? { codeExists: second.id } : null;
};

export function practiceForm(practice: VirtualPracticeSettings = {}) {
  const { status, username, description, basePrice, followupPrice, discountCodes = [] } = practice;
  const { phoneCall, videoCall } = practice.remoteConsultation ?? {};
  const codes = withIds(discountCodes).map(discountCodeForm);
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

/** Returns the stored settings, by default with the doctor's changes since the form was filled. */
export function practiceToSave(
  form: PracticeForm,
  filled: VirtualPracticeSettings = {},
  stored: VirtualPracticeSettings = {},
  withEdits = true,
): VirtualPracticeSettings {
  if (!withEdits) return practiceToSave(practiceForm(stored), stored, stored);
  const [edited, before, latest] = [form, practiceForm(filled), practiceForm(stored)].map((each) =>
    each.getRawValue(),
  ) as [PracticeValue, PracticeValue, PracticeValue];
  const { basePrice, followupPrice, remoteConsultation, ...texts } = mergeChanges(edited, before, latest);
  const [own, old, present] = [edited, before, latest].map(({ discountCodes }) => discountCodes);
  return {
    ...texts,
    basePrice: basePrice!,
    followupPrice: followupPrice!,
    discountCodes: mergeCodes(own!, old!, present!, stored).map(({ id, code, discount, active }) => ({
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

/** Merges the doctor's changes with discount codes that were changed on another device. */
function mergeCodes(edited: Codes, before: Codes, latest: Codes, stored: VirtualPracticeSettings): Codes {
  const like = (codes: Codes, { id }: Codes[number]) => codes.find((code) => code.id === id);
  const newCodeLike = (codes: Codes, { code }: Codes[number]) =>
    codes.find((other) => !like(before, other) && other.code.toUpperCase() === code.toUpperCase());
  const kept = latest.flatMap((code) => {
    const [own, old] = [like(edited, code), like(before, code)];
    if (!old) return { ...code, ...newCodeLike(edited, code), id: code.id };
    if (own) return mergeChanges(own, old, code);
    // Delete the code, or only switch it off if patients have used it.
    return usagesOf(code.id, stored).length ? { ...code, active: false } : [];
  });
  // A new code may already be stored, by another device or by a save whose response was lost.
  return [...kept, ...edited.filter((code) => !like(before, code) && !newCodeLike(latest, code))];
}

export const usagesOf = (codeId: string, { discountCodes }: VirtualPracticeSettings = {}): unknown[] =>
  withIds(discountCodes).find(({ id }) => id === codeId)?.usages ?? [];
