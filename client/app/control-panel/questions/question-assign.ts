import { ChangeDetectionStrategy, Component } from '@angular/core';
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
export class QuestionAssignComponent extends QuestionDialog {}
