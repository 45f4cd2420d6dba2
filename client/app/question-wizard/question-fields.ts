/*
 * Builds the wizard's form from the loaded context. Controls that a kind of question doesn't need
 * are disabled rather than left out: Angular skips them in validation, and the form keeps one
 * shape, from which `QuestionFields` is derived. Two subscriptions tie controls together, the
 * nickname to anonymity and the description's length to the extra characters.
 */
import { inject } from '@angular/core';
import { FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import { descriptionControl, descriptionLimit } from '@app/services/question-rules';
import type { VeterinaryDetails } from '@model/records/question';
import { freeUntil, isIncluded } from '@model/rules/price-lines';
import { Extras } from '@model/tables/extras';
import { askerFields } from './patient-fields';
import { WizardContext } from './wizard-context';

const { required, min, max, maxLength } = Validators;

const choice = <T>(value: T | null = null, rules: ValidatorFn[] = []) =>
  new FormControl<T | null>(value, rules);
/**
 * Non-nullable, so a reset returns to the starting value instead of null.
 */
const flag = (value = false) => new FormControl(value, { nonNullable: true });

function patientFields(firstName: string, lastName: string, isVeterinary: boolean) {
  const animal = new FormGroup({
    animalType: textControl([required, maxLength(30)]),
    breed: textControl([required, maxLength(30)]),
    weight: choice<number>(null, [required, min(0.01), max(500)]),
    sterilised: choice<NonNullable<VeterinaryDetails['sterilised']>>(null, [required]),
  });
  const fields = new FormGroup({
    ...askerFields(firstName, lastName),
    veterinary: animal,
  });
  // Otherwise the required animal fields would keep the form invalid for a human patient.
  if (!isVeterinary) animal.disable();
  return fields;
}

/** Returns whether extra characters and priority are preselected. */
export const givenOptions = (context: WizardContext, description = '') => ({
  extendedChars:
    isIncluded('characters', context.isPractice, context.pricing()) ||
    (!context.entry!.isFreeClarification && Extras.characters.isNeededFor(description)),
  priority: !!freeUntil('priority', context.pricing()),
});

/** Creates the wizard's form. Call it only after `WizardContext` has loaded. */
export function questionFields() {
  const context = inject(WizardContext);
  const { isFollowUp, isVideoMeeting } = context.entry!;
  const patient = context.patient();
  const about = patientFields(patient?.firstName ?? '', patient?.lastName ?? '', context.isVeterinary());
  const phone = textControl([required], patient?.phone);
  // Disables the whole group, so a follow-up isn't held up by missing patient details.
  if (isFollowUp) about.disable();
  // The phone number is required, but only a video meeting asks for it.
  if (!isVideoMeeting) phone.disable();

  const interpretsOnly = context.interpretsOnly();
  const given = givenOptions(context);
  // Created before the form because the validator below reads it.
  const extendedChars = flag(given.extendedChars);
  // Looks up the limit at each check, since it changes with `extendedChars`;
  // `Validators.maxLength` would fix one number. With a limit of 500, 500 characters pass and 501
  // fail, under the same `maxlength` key that Angular uses.
  const withinLimit: ValidatorFn = ({ value }) =>
    value.length > descriptionLimit(extendedChars.value) ? { maxlength: true } : null;
  const form = new FormGroup({
    about,
    phoneNumber: phone,
    emotionalState: choice<number>(),
    description: descriptionControl('', [...(isVideoMeeting ? [] : [required]), withinLimit]),
    extendedChars,
    priority: flag(given.priority),
    attachImage: flag(context.firstImageIsFree()),
    attachVideo: flag(),
    medicalTestsInterpretation: flag(interpretsOnly),
    medicalImagisticsInterpretation: flag(interpretsOnly),
  });

  // An anonymous patient needs no nickname, and disabling the control lifts its `required` rule.
  // The listener runs on changes, not for the starting value.
  about.controls.anonymous.valueChanges.subscribe((isAnonymous) => {
    if (isAnonymous) about.controls.nickname.disable();
    else about.controls.nickname.enable();
  });
  // Angular checks the description again only when the description itself changes, so a new limit
  // needs this push.
  extendedChars.valueChanges.subscribe(() => form.controls.description.updateValueAndValidity());
  return form;
}

export type QuestionFields = ReturnType<typeof questionFields>;
