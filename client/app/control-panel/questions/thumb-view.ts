/*
 * Dialog that lists the answers of one question, each with a button to approve the user's thumb or
 * withdraw the approval. The base class supplies the question and opens the dialog. The buttons
 * read the approval from the record, so their icon and wording change when the record does.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { feedbackDecisions } from '../shared/feedback-decisions';
import { QuestionDialog } from './question-dialog';

@Component({
  selector: 'thumb-view',
  template: `
    <kv-modal class="small" [title]="title()">
      <modal-content>
        @for (answer of question()?.answers; track $index) {
          @let isApproved = !!answer.feedback?.thumbApproved;
          <div class="answer">
            <span>{{ doctorOf(answer) | displayName }}</span>
            <button
              type="button"
              class="ui button"
              [class.primary]="!isApproved"
              [busy]="toggleThumbApproval.isDoing(question()!, $index, !isApproved)"
              (click)="toggleThumbApproval(question()!, $index, !isApproved)"
            >
              <i class="{{ isApproved ? 'close' : 'check' }} icon" aria-hidden="true"></i>
              {{ isApproved ? 'Dezaprobă' : 'Aprobă' }}
            </button>
          </div>
        }
      </modal-content>
      <modal-actions>
        <button closesModal></button>
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    .answer {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 1rem;
    }
    .answer + .answer {
      margin-top: 1rem;
    }
  `,
  imports: [BusyDirective, DisplayNamePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ThumbViewComponent extends QuestionDialog {
  /**
   * Takes the question, the index of the answer and the wanted approval. The template passes the
   * opposite of the present state, and a missing approval counts as false, so the first click
   * approves.
   */
  protected readonly toggleThumbApproval = feedbackDecisions().toggleThumbApproval;
  /**
   * Uses the thumb of the first answer only, even if several are listed. Without feedback the
   * title is just "Thumbs".
   */
  protected readonly title = computed(
    () => `Thumbs ${this.question()?.answers?.[0]?.feedback?.thumbsUpOrDown ?? ''}`,
  );
}
