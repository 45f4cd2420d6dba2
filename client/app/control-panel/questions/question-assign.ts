import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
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
  private readonly wasOpened = signal(false);

  constructor() {
    super();
    // The doctors stay loaded for the next question.
    subscribeTo('assignDoctors', () => (this.wasOpened() ? [] : null));
  }

  override open(questionId: string): void {
    this.wasOpened.set(true);
    super.open(questionId);
  }
}
