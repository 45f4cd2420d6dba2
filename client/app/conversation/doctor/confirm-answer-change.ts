import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import type { QuestionFile } from '@model/records/question';

interface AnswerChange {
  questionId: string;
  answerIndex: number;
  /** Called when the answer is saved, because the text may change while the dialog is open. */
  content: () => { answer: string; files: QuestionFile[] };
  saved: () => void;
}

/** Asks whether to notify the patient of the changed answer, and saves the answer. */
@Component({
  selector: 'confirm-answer-change',
  template: `
    <kv-modal id="confirmAnswerChangeModal" class="small" title="Notifică utilizatorul?">
      <modal-content>
        <div class="ui info message">Vrei să anunțăm utilizatorul că ai actualizat răspunsul?</div>
      </modal-content>
      <modal-actions>
        <button type="button" class="ui button" [disabled]="sendAnswer.isBusy()" (click)="sendAnswer(false)">
          Nu este nevoie
        </button>
        <button
          id="submitChangeAnswer"
          type="button"
          class="ui primary button"
          [disabled]="sendAnswer.isBusy()"
          (click)="sendAnswer(true)"
        >
          Da, notifică
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmAnswerChangeComponent {
  private readonly connection = inject(PlatformConnection);
  readonly confirmAnswerChangeModal = viewChild.required(KvModalComponent);

  private readonly change = signal<AnswerChange | undefined>(undefined);

  /** The caller must keep the typed text until `saved` is called. */
  open(change: AnswerChange): void {
    this.change.set(change);
    this.confirmAnswerChangeModal().show();
  }

  readonly sendAnswer = userAction(async (notifyPatient: boolean) => {
    const { questionId, answerIndex, content, saved } = this.change()!;
    const { answer, files } = content();
    this.confirmAnswerChangeModal().hide();
    await this.connection.call('editAnswer', questionId, answerIndex, answer, files, notifyPatient);
    saved();
  }, 'Răspunsul nu a putut fi modificat.');
}
