/*
 * Shows how much time a conversation has left, worked out from the question's last update and a
 * live clock.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { liveTime } from '@app/data/clock';
import type { Question } from '@model/records/question';
import { conversationExpiresAt } from '@model/rules/conversation-expiry';
import { SignalPipe } from './signal-pipe';
import { describeTimeLeft } from './time-left-until.pipe';

@Pipe({ name: 'conversationExpiryTime', pure: false })
export class ConversationExpiryTimePipe
  extends SignalPipe<Question | null | undefined>
  implements PipeTransform
{
  private readonly now = liveTime('second');

  protected describe(question: Question | null | undefined): string {
    // Without an update time there is no expiry to count towards, so the text is blank.
    if (!question?.updatedAt) return '';
    const timeLeft = conversationExpiresAt(question.updatedAt).getTime() - this.now().getTime();
    // A rest of exactly zero still counts as time left.
    return timeLeft < 0 ? this.translate.instant('A expirat') : describeTimeLeft(timeLeft, this.translate);
  }
}
