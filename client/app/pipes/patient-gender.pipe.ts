/*
 * Turns a question's stored gender into Romanian text. No gender gives a blank, while a value
 * outside the table, such as "altul", becomes "Altul".
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { Question } from '@model/records/question';

const genders: Partial<Record<string, string>> = {
  male: 'Bărbat',
  female: 'Femeie',
  mascul: 'Mascul',
  femela: 'Femelă',
  'nu stiu': 'Necunoscut',
};

@Pipe({ name: 'patientGender' })
export class PatientGenderPipe implements PipeTransform {
  transform(question: Pick<Question, 'patientDetails'> | null | undefined): string {
    const gender = question?.patientDetails?.gender;
    return gender ? (genders[gender] ?? 'Altul') : '';
  }
}
