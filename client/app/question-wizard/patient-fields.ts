/*
 * Defines the controls for the details of the person who asks, and the component that shows them.
 * `askerFields` only creates the controls; its caller puts them into a form group, and
 * `PatientFields` receives a finished group through `about`. The component therefore holds no form
 * state of its own, and its other inputs are flags for the template.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { textControl } from '@app/kit/form/form-rules';
import { displayName } from '@app/pipes/display-name.pipe';
import {
  emailInsideValidator,
  noContactDetails,
  phoneInsideValidator,
  titleControl,
} from '@app/services/question-rules';
import type { PatientDetails } from '@model/records/question';

const { required, min, max, minLength, maxLength } = Validators;

/**
 * Each call creates new controls, so two forms never share values. Without names, the nickname
 * starts empty and fails `required`. With only the first name "Ana", the outer `trim` drops the
 * joining space; after the cut at 50 characters, the second one drops a space left at the end.
 */
export const askerFields = (firstName = '', lastName = '') => ({
  nickname: textControl(
    [required, minLength(3), maxLength(50), ...noContactDetails],
    // Profile names may be longer than this field allows.
    `${firstName} ${lastName}`.trim().slice(0, 50).trim(),
  ),
  anonymous: new FormControl(false, { nonNullable: true }),
  city: textControl([required, maxLength(50), emailInsideValidator, phoneInsideValidator]),
  age: new FormControl<number | null>(null, [required, min(0), max(200)]),
  gender: new FormControl<NonNullable<PatientDetails['gender']> | null>(null, [required]),
  title: titleControl(),
});

@Component({
  selector: 'patient-fields',
  templateUrl: './patient-fields.html',
  styleUrl: './question-fields.css',
  styles: `
    small {
      margin-top: 0.35rem;
      overflow-wrap: anywhere;
    }
  `,
  imports: [NgTemplateOutlet, ReactiveFormsModule, TranslatePipe, FormField, NumberFieldDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatientFields {
  /**
   * Typed as a plain `FormGroup`, so the compiler can't check that the controls the template needs
   * are there.
   */
  readonly about = input.required<FormGroup>();
  /** If true, the form must contain a `veterinary` group. */
  readonly isVeterinary = input(false);
  /**
   * `booleanAttribute` lets a parent write the bare attribute, which counts as true.
   */
  readonly offersAnonymity = input(false, { transform: booleanAttribute });
  readonly forConsultation = input(false, { transform: booleanAttribute });
  readonly isAnonymous = input(false);

  private readonly user = inject(Accounts).user;
  /**
   * Uses the first email address, and falls back to the display name if that address is missing or
   * empty.
   */
  protected readonly account = computed(() => this.user()?.emails?.[0]?.address || displayName(this.user()));

  protected readonly genders = [
    { value: 'male', name: 'Bărbat' },
    { value: 'female', name: 'Femeie' },
    { value: 'other', name: 'Altul' },
  ];
  protected readonly animalGenders = [
    { value: 'mascul', name: 'Mascul' },
    { value: 'femela', name: 'Femelă' },
    { value: 'altul', name: 'Altul' },
    { value: 'nu stiu', name: 'Nu știu' },
  ];
}
