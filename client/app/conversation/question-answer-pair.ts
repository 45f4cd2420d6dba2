import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { Question } from '@model/records/question';
import { AnswerBubble } from './answer-bubble';
import { FeedbackBubbleComponent } from './feedback-bubble';
import { QuestionBubble } from './question-bubble';

/** An earlier question of the conversation, the answers to it, and what the patient thought of them. */
@Component({
  selector: 'question-answer-pair',
  template: `
    @if (isShown()) {
      <question-bubble isEarlier [question]="question()" />
    }
    @for (answer of question().answers; track $index) {
      <answer-bubble isEarlier [question]="question()" [answer]="answer" />
      <feedback-bubble [question]="question()" [index]="$index" />
    }
  `,
  imports: [AnswerBubble, FeedbackBubbleComponent, QuestionBubble],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAnswerPairComponent {
  private readonly role = inject(Accounts).role;

  /** As it was when the conversation opened. */
  readonly earlier = input.required<Question>();
  /** An administrator may add a file to it meanwhile. */
  private readonly subscription = subscribeTo('question', () => [this.earlier()._id]);
  protected readonly question = computed(() => {
    const { _id } = this.earlier();
    const current = this.subscription.ready() ? Questions.get(_id) : undefined;
    return current?.owner ? current : this.earlier();
  });

  /** Doctors have nothing to do with a question that an administrator ended. */
  protected readonly isShown = computed(() => this.role() !== 'doctor' || !this.question().noAnswerNeeded);
}
