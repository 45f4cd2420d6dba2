import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { ConversationStore } from './conversation-store';
import { QuestionBubble } from './question-bubble';

/** The open question, which its patient can correct until a doctor has answered. */
@Component({
  selector: 'question-card',
  template: `<question-bubble [question]="store.question()" (invoicesWanted)="invoicesWanted.emit()" />`,
  imports: [QuestionBubble],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionCard {
  protected readonly store = inject(ConversationStore);

  readonly invoicesWanted = output();
}
