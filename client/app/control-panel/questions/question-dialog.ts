import { Directive } from '@angular/core';
import { Questions, Users } from '@app/data/collections';
import type { Question, QuestionAnswer } from '@model/records/question';
import type { User } from '@model/records/user';
import { RecordDialog } from '../shared/record-dialog';

/** A dialog about one question of the list. */
@Directive()
export abstract class QuestionDialog extends RecordDialog<Question> {
  protected readonly records = Questions;
  protected readonly questionId = this.recordId;
  protected readonly question = this.shown;

  /** The list brings the records of all doctors whom its questions name. */
  protected doctorOf({ doctorId }: QuestionAnswer): User | undefined {
    return Users.get(doctorId);
  }
}
