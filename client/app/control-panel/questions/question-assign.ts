/*
 * Wraps `QuestionAssignment` in a modal for the question that the base dialog shows, and hides the
 * modal when the content reports a navigation. It also adds the content's unsaved time slot to the
 * obstacles of the base dialog.
 */
import { ChangeDetectionStrategy, Component, linkedSignal, viewChild } from '@angular/core';
import { subscribeTo } from '@app/data/subscribe-to';
import { KV_MODAL } from '@app/kit/modal/modal';
import { QuestionAssignment } from './question-assignment';
import { QuestionDialog } from './question-dialog';

@Component({
  selector: 'question-assign',
  template: `
    <kv-modal class="large" title="Asignează doctori">
      <modal-content>
        @if (question(); as question) {
          <question-assignment [question]="question" (navigated)="modal().hide()" />
        }
      </modal-content>
    </kv-modal>
  `,
  imports: [QuestionAssignment, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAssignComponent extends QuestionDialog {
  private readonly wasOpened = linkedSignal<string | undefined, boolean>({
    source: this.questionId,
    // Once true, it stays true: opening "Q1" gives true, and the undefined id after closing keeps
    // it through `last.value`.
    computation: (questionId, last) => !!questionId || !!last?.value,
  });
  /** Keeps the doctors loaded for the next question. */
  protected readonly doctors = subscribeTo('assignDoctors', () => (this.wasOpened() ? [] : null));
  private readonly assignment = viewChild(QuestionAssignment);

  protected override obstacle(): string {
    const isUnsaved = this.assignment()?.hasUnsavedSlot();
    // An inherited obstacle comes first. Without a question there is no assignment view, so
    // nothing counts as unsaved.
    return super.obstacle() || (isUnsaved ? 'Noul interval orar nu este salvat încă.' : '');
  }
}
