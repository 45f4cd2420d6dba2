/*
 * Gives the question dialogs their common base: it connects the generic record dialog to the
 * `Questions` collection and subscribes to the shown question, its owner and the doctors named in
 * it. Subclasses read `question` and `questionId`, which are the inherited signals under clearer
 * names.
 */
import { Directive } from '@angular/core';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { Question, QuestionAnswer } from '@model/records/question';
import type { User } from '@model/records/user';
import { doctorsNamedIn } from './question-labels';
import { RecordDialog } from '../shared/record-dialog';

@Directive()
export abstract class QuestionDialog extends RecordDialog<Question> {
  protected readonly records = Questions;
  protected readonly subscription = subscribeTo('question', this.subscriptionArgs);
  protected readonly deleted: string = 'Întrebarea a fost ștearsă între timp.';
  protected readonly questionId = this.recordId;
  protected readonly question = this.shown;

  constructor() {
    super();
    subscribeTo('user', () => [this.question()?.owner]);
    subscribeTo('doctorsPanel', () => {
      // The arguments depend on the loaded question, so they are computed again when it changes,
      // for example when another doctor is named in it.
      const question = this.question();
      return question ? [doctorsNamedIn(question)] : null;
    });
  }

  protected doctorOf({ doctorId }: QuestionAnswer): User | undefined {
    return Users.get(doctorId);
  }
}
