/*
 * Opens the notification dialog for a given user, optionally with a prepared message and the
 * question that it concerns.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import type { Question } from '@model/records/question';
import { aboutQuestion, NotifyDialog } from './notify-dialog';

@Component({
  selector: 'user-notify',
  template: '<notify-dialog />',
  imports: [NotifyDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserNotifyComponent {
  private readonly dialog = viewChild.required(NotifyDialog);

  open(userId: string, message?: string | null, question?: Question): void {
    // Spreading an undefined question adds nothing, so the dialog then gets just the user and the
    // message.
    this.dialog().write({ userId, message, ...(question && aboutQuestion(question)) });
  }
}
