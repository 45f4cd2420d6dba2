/*
 * Sums a patient up in one comma-separated line: gender and age first, then an animal's weight,
 * type and breed where they are known.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { QuestionForm } from '@model/records/question-form';
import { inYears } from '@model/rules/years';
import { SignalPipe } from './signal-pipe';

type Patient = Pick<QuestionForm, 'age' | 'gender' | 'veterinary'>;

const genders: Partial<Record<string, string>> = {
  male: 'Bărbat',
  female: 'Femeie',
  mascul: 'Mascul',
  femela: 'Femelă',
};

@Pipe({ name: 'patientLine', pure: false })
export class PatientLinePipe extends SignalPipe<Patient | undefined> implements PipeTransform {
  protected describe(patient: Patient | undefined): string {
    const { gender, age, veterinary } = patient ?? {};
    const { weight, animalType, breed } = veterinary ?? {};
    // A gender that is missing or outside the table is written as "Altul". Age is tested against
    // null and undefined only, so that 0 is kept.
    const details = [
      this.translate.instant(genders[gender ?? ''] ?? 'Altul'),
      age != null && inYears(Number(age), this.translate.isDefaultLang),
      weight && `${weight} kg`,
      animalType,
      breed,
    ];
    // Removes false, undefined and empty entries, which would otherwise leave stray commas.
    return details.filter(Boolean).join(', ');
  }
}
