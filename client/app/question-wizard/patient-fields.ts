import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** Who has the problem: the patient, or the patient's animal. */
@Component({
  selector: 'patient-fields',
  templateUrl: './patient-fields.html',
  styleUrl: './question-fields.css',
  imports: [ReactiveFormsModule, TranslatePipe, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatientFields {
  protected readonly target = inject(WizardTarget);
  protected readonly written = inject(WrittenQuestion);
  protected readonly about = this.written.form.controls.about;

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
