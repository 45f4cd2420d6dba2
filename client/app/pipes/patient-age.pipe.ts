/*
 * Writes the patient's age in years, in the current language.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { Question } from '@model/records/question';
import { inYears } from '@model/rules/years';
import { SignalPipe } from './signal-pipe';

type Asked = Pick<Question, 'patientDetails'> | null | undefined;

@Pipe({ name: 'patientAge', pure: false })
export class PatientAgePipe extends SignalPipe<Asked> implements PipeTransform {
  protected describe(question: Asked): string {
    const age = question?.patientDetails?.age;
    // The loose comparison catches null and undefined but not 0, so an age of 0 is still written.
    return age == null ? '' : inYears(age, this.translate.isDefaultLang);
  }
}
