/*
 * Lets a parent open the notification dialog for a question's owner when it has only the
 * question's id.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { Questions } from '@app/data/collections';
import { aboutQuestion, NotifyDialog } from './notify-dialog';

@Component({
  selector: 'question-notify',
  template: '<notify-dialog title="Notifică intrebarea" [showsUser]="false" [offersSms]="false" />',
  imports: [NotifyDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionNotifyComponent {
  private readonly dialog = viewChild.required(NotifyDialog);

  open(questionId: string): void {
    const question = Questions.get(questionId);
    // Without a stored question or an owner there is nobody to write to, so the dialog stays
    // closed.
    if (question?.owner) this.dialog().write({ userId: question.owner, ...aboutQuestion(question) });
  }
}
