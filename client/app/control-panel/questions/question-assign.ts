import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { confirmation } from '@app/kit/modal/confirmation';
import { KV_MODAL } from '@app/kit/modal/modal';
import { QuestionAssignment } from './question-assignment';
import { QuestionDialog } from './question-dialog';

/** Where administrators route a question to doctors. Each opening begins afresh. */
@Component({
  selector: 'question-assign',
  template: `
    <kv-modal class="large" title="Asignează doctori">
      <modal-content>
        @if (question(); as question) {
          <question-assignment [question]="question" (left)="modal().hide()" />
        }
      </modal-content>
      <modal-actions>
        <button type="button" class="ui primary button" (click)="end()">
          <i class="check icon" aria-hidden="true"></i>Ok
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [QuestionAssignment, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAssignComponent extends QuestionDialog {
  private readonly confirm = confirmation();
  private readonly assignment = viewChild(QuestionAssignment);

  protected async end(): Promise<void> {
    const mayEnd =
      !this.assignment()?.hasUnsavedSlot() ||
      (await this.confirm({
        title: 'Renunți la noul interval orar?',
        text: 'L-ai ales, dar nu l-ai salvat.',
        yes: 'Renunță',
        no: 'Înapoi',
      }));
    if (mayEnd) this.modal().hide();
  }
}
