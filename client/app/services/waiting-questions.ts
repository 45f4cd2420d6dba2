import { inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';

/** How many questions wait for the signed-in doctor: one number for the menu and the list. */
@Injectable({ providedIn: 'root' })
export class WaitingQuestions {
  private readonly role = inject(Accounts).role;
  private readonly answer = answerOf('assignedQuestionsCount', () => (this.role() === 'doctor' ? [] : null));

  readonly count = this.answer.value;

  countAgain(): void {
    if (this.role() === 'doctor') void this.answer.ask();
  }
}
