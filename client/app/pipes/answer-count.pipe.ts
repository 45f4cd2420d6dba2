/*
 * Words the number of answers in Romanian; zero, null and undefined all give "Niciun răspuns".
 */
import { Pipe, PipeTransform } from '@angular/core';

@Pipe({ name: 'answerCount' })
export class AnswerCountPipe implements PipeTransform {
  transform(count: number | null | undefined): string {
    if (!count) return 'Niciun răspuns';
    return count === 1 ? 'Un răspuns' : `${count} Răspunsuri`;
  }
}
