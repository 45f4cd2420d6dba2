import { Pipe, PipeTransform } from '@angular/core';
import type { Question } from '@model/records/question';

@Pipe({ name: 'patientAge' })
export class PatientAgePipe implements PipeTransform {
  transform(question: Pick<Question, 'patientDetails'> | null | undefined): string {
    const age = question?.patientDetails?.age;
    return age ? `${age} ani` : '';
  }
}
