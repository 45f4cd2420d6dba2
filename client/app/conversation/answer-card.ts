import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { QuestionAnswer } from '@model/records/question';
import { AnswerBubble } from './answer-bubble';
import { Consultation } from './consultation';
import { ConversationStore } from './conversation-store';
import { AnswerEdit } from './doctor/answer-edit';

@Component({
  selector: 'answer-card',
  template: `
    @let asked = store.question();
    <answer-bubble
      [question]="asked"
      [answer]="answer()"
      [isEdited]="isEditing()"
      [textId]="answerIndex() ? undefined : 'currentQuestionAnswer'"
    >
      @if (answer().remoteConsultation; as proposal) {
        <consultation aboutConsultation [question]="asked" [proposal]="proposal" />
      }
      @if (isEditing()) {
        <answer-edit [answer]="answer()" [answerIndex]="answerIndex()" (closed)="wantsToEdit.set(false)" />
      } @else if (canEdit()) {
        <div class="form-actions">
          <button
            id="changeAnswerButton"
            type="button"
            class="ui basic button"
            (click)="wantsToEdit.set(true)"
          >
            <i class="edit icon" aria-hidden="true"></i>
            {{ (asked.isVideoMeeting ? 'Modifică scrisoare medicală' : 'Modifică răspuns') | i18n }}
          </button>
        </div>
      }
    </answer-bubble>
  `,
  imports: [AnswerBubble, AnswerEdit, Consultation, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerCard {
  protected readonly store = inject(ConversationStore);

  readonly answer = input.required<QuestionAnswer>();
  readonly answerIndex = input.required<number>();

  protected readonly canEdit = computed(
    () => this.answer().doctorId === this.store.userId() && this.store.shows('answerEdit'),
  );
  protected readonly wantsToEdit = signal(false);
  protected readonly isEditing = computed(() => this.canEdit() && this.wantsToEdit());
}
