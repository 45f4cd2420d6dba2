/*
 * Displays the conversation's current question with its meeting controls and lets it be edited in
 * place. The store decides whether editing is offered; a local flag swaps the edit link for the
 * form and, while editing is allowed, reduces the bubble to its head. If video permissions are
 * lacking, a panel appears below and writes its result back into the meeting's state, which
 * decides whether the panel stays.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { Drafts } from '@app/services/drafts';
import { VideoMeetingPermissionsComponent } from '@app/video-meetings/video-meeting-permissions';
import { ConversationStore } from './conversation-store';
import { MeetingControls } from './meeting-controls';
import { changesKey, QuestionEdit } from './patient/question-edit';
import { QuestionBubble } from './question-bubble';
import { VideoMeeting } from './video-meeting';

@Component({
  selector: 'question-card',
  template: `
    <question-bubble
      [question]="store.question()"
      [isHeadOnly]="isEditingQuestion() && store.shows('questionEdit')"
    >
      <meeting-controls aboutMeeting />
      @if (isEditingQuestion()) {
        <question-edit opensInPlace (closed)="isEditingQuestion.set(false)" />
      }
      @if (store.shows('questionEdit')) {
        <div class="edit" [hidden]="isEditingQuestion()">
          <button type="button" class="plain-button link" (click)="isEditingQuestion.set(true)">
            <i class="edit icon" aria-hidden="true"></i> {{ 'Editează' | i18n }}
          </button>
        </div>
      }
    </question-bubble>
    @if (meeting.lacksPermissions()) {
      <video-meeting-permissions
        [permissionsState]="meeting.permissionsState()"
        (tried)="meeting.permissionsState.set($event)"
      />
    }
  `,
  styles: `
    .edit {
      margin-bottom: -0.5rem;
      text-align: right;
    }
  `,
  imports: [
    MeetingControls,
    OpensInPlace,
    QuestionBubble,
    QuestionEdit,
    TranslatePipe,
    VideoMeetingPermissionsComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionCard {
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);
  private readonly drafts = inject(Drafts);
  /** True while the patient edits the question, or sees unsent changes that can no longer be saved. */
  protected readonly isEditingQuestion = linkedSignal<boolean, boolean>({
    source: () => this.store.shows('questionEdit'),
    // This runs again when the right to edit appears or ends. The previous value includes one set
    // by a click, so an open form survives the end of that right. Otherwise the form opens by
    // itself only if editing is not offered and a draft has a description; with the right present,
    // the same draft leaves it closed behind the edit link.
    computation: (isInTime, before) =>
      !!before?.value ||
      (!isInTime &&
        !!this.drafts.read<{ description: string }>(changesKey(this.store.questionId))?.description),
  });
  private readonly edit = viewChild(QuestionEdit);
  /**
   * The form exists only while editing, so at other times the query is undefined and this is
   * false.
   */
  readonly hasUnsavedChanges = computed(() => !!this.edit()?.hasUnsavedChanges());
}
