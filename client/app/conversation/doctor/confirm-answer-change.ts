import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import type { QuestionFile } from '@model/records/question';

interface AnswerChange {
  questionId: string;
  answerIndex: number;
  /** Read when it is sent: another device may have added to the answer since the dialog opened. */
  content: () => { answer: string; files: QuestionFile[] };
  saved: () => void;
}

/** Saves a doctor's change of an answer that has been sent, and asks whether the patient is to hear of it. */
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

  /** `saved` is called once the platform has the change. Until then what was typed is the host's to keep. */
  open(change: AnswerChange): void {
    this.change.set(change);
    this.confirmAnswerChangeModal().show();
  }

  /** Busy while the change is on its way. */
  readonly sendAnswer = userAction(async (notifyPatient: boolean) => {
    const { questionId, answerIndex, content, saved } = this.change()!;
    const { answer, files } = content();
    this.confirmAnswerChangeModal().hide();
    await this.connection.call('editAnswer', questionId, answerIndex, answer, files, notifyPatient);
    saved();
  }, 'Răspunsul nu a putut fi modificat.');
}
