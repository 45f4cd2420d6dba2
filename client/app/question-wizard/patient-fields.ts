import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { textControl } from '@app/kit/form/form-rules';
import { emailInsideValidator, phoneInsideValidator } from '@app/services/helpers.service';
import { noContactDetails, titleControl } from '@app/services/question-rules';
import type { PatientDetails } from '@model/records/question';

const { required, min, max, minLength, maxLength } = Validators;

/** Who asks, and in a few words what about. */
export const askerFields = (firstName = '', lastName = '') => ({
  nickname: textControl(
    [required, minLength(3), maxLength(50), ...noContactDetails],
    // Names in profiles may be longer.
    `${firstName} ${lastName}`.trim().slice(0, 50).trim(),
  ),
  anonymous: new FormControl(false, { nonNullable: true }),
  city: textControl([required, maxLength(50), emailInsideValidator, phoneInsideValidator]),
  age: new FormControl<number | null>(null, [required, min(0), max(200)]),
  gender: new FormControl<NonNullable<PatientDetails['gender']> | null>(null, [required]),
  title: titleControl(),
});

/**
 * Who has the problem: the patient, or the patient's animal. Its controls are `askerFields`. The emotional state stands in
 * its content.
 */
@Component({
  selector: 'patient-fields',
  templateUrl: './patient-fields.html',
  styleUrl: './question-fields.css',
  imports: [NgTemplateOutlet, ReactiveFormsModule, TranslatePipe, FormField, NumberFieldDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatientFields {
  readonly about = input.required<FormGroup>();
  /** Also has the controls of `veterinary`. */
  readonly isVeterinary = input(false);
  readonly offersAnonymity = input(false, { transform: booleanAttribute });
  /** In a request for a consultation, the locality stands below age and sex. */
  readonly forConsultation = input(false, { transform: booleanAttribute });
  /** The patient has chosen it. */
  readonly isAnonymous = input(false);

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
