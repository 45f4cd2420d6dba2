import {
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { ConversationHeaderComponent } from '@app/conversations/conversation-header';
import { DisplayInvoiceComponent } from '@app/invoices/display-invoice';
import { Loader } from '@app/kit/loader';
import { HelpersService } from '@app/services/helpers.service';
import { AnswerBubble } from './answer-bubble';
import { FeedbackBubbleComponent } from './companions/feedback-bubble';
import { QuestionAnswerPairComponent } from './companions/question-answer-pair';
import { ConversationStore } from './conversation-store';
import { ConversationTitle } from './conversation-title';
import { QuestionCard } from './question-card';
import { keepEndInView } from './keep-end-in-view';
import { visitQuestion } from './visit-question';

/** One question with its thread, and what its reader can do there. */
@Component({
  selector: 'open-question',
  templateUrl: './open-question.html',
  styles: `
    .column {
      max-width: 700px;
      margin: 0 auto;
      padding: 1rem;
    }
    .loader {
      margin-top: 30vh !important;
    }
  `,
  imports: [
    AnswerBubble,
    ConversationHeaderComponent,
    ConversationTitle,
    DisplayInvoiceComponent,
    FeedbackBubbleComponent,
    Loader,
    QuestionAnswerPairComponent,
    QuestionCard,
  ],
  providers: [ConversationStore],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OpenQuestion {
  protected readonly store = inject(ConversationStore);
  private readonly column = viewChild<ElementRef<HTMLElement>>('column');
  private readonly end = viewChild<ElementRef<HTMLElement>>('end');

  constructor() {
    const helpers = inject(HelpersService);
    effect(() => {
      const { title = '', description = '' } = this.store.question();
      untracked(() => helpers.setMetaTags(`${title} | Kelvora`, description));
    });
    keepEndInView(this.column, this.end);
    visitQuestion();
  }
}
