import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import type { Question } from '@model/records/question';
import { AnswerBubble } from './answer-bubble';
import { FeedbackBubbleComponent } from './feedback-bubble';
import { QuestionBubble } from './question-bubble';

/** An earlier question of the conversation, the answer to it, and what the patient thought of that. */
@Component({
  selector: 'question-answer-pair',
  template: `
    @if (isShown()) {
      <question-bubble [question]="question()" />
    }
    @if (question().answers?.[0]; as answer) {
      <answer-bubble [question]="question()" [answer]="answer" />
      <feedback-bubble [question]="question()" />
    }
  `,
  imports: [AnswerBubble, FeedbackBubbleComponent, QuestionBubble],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAnswerPairComponent {
  private readonly role = inject(Accounts).role;

  readonly question = input.required<Question>();

  /** Doctors have nothing to do with a question that an administrator ended. */
  protected readonly isShown = computed(() => this.role() !== 'doctor' || !this.question().noAnswerNeeded);
}
