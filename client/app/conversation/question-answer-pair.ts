/*
 * Shows one earlier question, then an answer bubble and a feedback bubble for each of its answers.
 * The input supplies the id and the first content; a subscription to that id brings the current
 * record, which replaces the input once it is ready and carries an owner. A doctor may get the
 * answers without the question bubble.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { Question } from '@model/records/question';
import { AnswerBubble } from './answer-bubble';
import { FeedbackBubbleComponent } from './feedback-bubble';
import { QuestionBubble } from './question-bubble';

/** A previous question of the conversation, with its answers and feedback. */
@Component({
  selector: 'question-answer-pair',
  template: `
    @if (isShown()) {
      <question-bubble isEarlier [question]="question()" />
    }
    @for (answer of question().answers; track $index) {
      <answer-bubble isEarlier [question]="question()" [answer]="answer" />
      <feedback-bubble [question]="question()" [answerIndex]="$index" />
    }
  `,
  imports: [AnswerBubble, FeedbackBubbleComponent, QuestionBubble],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAnswerPairComponent {
  private readonly role = inject(Accounts).role;

  readonly earlier = input.required<Question>();
  private readonly subscription = subscribeTo('question', () => [this.earlier()._id]);
  protected readonly question = computed(() => {
    const { _id } = this.earlier();
    // Until the subscription is ready the collection isn't consulted. Reading ready() here also
    // makes the value recompute when the data arrives.
    const current = this.subscription.ready() ? Questions.get(_id) : undefined;
    // Users without access get only the question's id.
    return current?.owner ? current : this.earlier();
  });

  /** Doctors don't see previous questions that need no answer. */
  protected readonly isShown = computed(() => this.role() !== 'doctor' || !this.question().noAnswerNeeded);
}
