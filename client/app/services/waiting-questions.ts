/*
 * Exposes a platform count as a signal, with an argument list only while the role is doctor;
 * `countAgain` has the same guard, so it reloads nothing for other roles.
 */
import { inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';

@Injectable({ providedIn: 'root' })
export class WaitingQuestions {
  private readonly accounts = inject(Accounts);
  private readonly role = this.accounts.role;
  private readonly answer = methodResource(
    'assignedQuestionsCount',
    () => (this.role() === 'doctor' ? [] : null),
    { reloadOn: this.accounts.user },
  );

  readonly count = this.answer.value;

  countAgain(): void {
    if (this.role() === 'doctor') void this.answer.reload();
  }
}
