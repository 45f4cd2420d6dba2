/*
 * Takes an addition to a sent answer from the caller, asks about notifying the patient, and saves
 * in either case. `open` stores the change and shows the dialog; both buttons run `sendAnswer`,
 * which reads the addition, merges it with the stored answer and reports back through `saved`.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { Questions } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import type { QuestionFile } from '@model/records/question';

interface AnswerChange {
  questionId: string;
  answerIndex: number;
  /** Called when the answer is saved, because the text may change while the dialog is open. */
  addition: () => { text: string; files: readonly QuestionFile[] };
  /**
   * Runs only after a successful save, so the caller can drop its draft here.
   */
  saved: () => void;
}

/** Asks whether to notify the patient of the changed answer, and saves the answer. */
@Component({
  selector: 'confirm-answer-change',
  template: `
    <kv-modal id="confirmAnswerChangeModal" class="small" title="Notifică utilizatorul?">
      <modal-content>
        <div class="ui info message">
          Vrei să anunțăm utilizatorul că ai actualizat răspunsul? Altfel, vede modificarea doar când deschide
          conversația.
        </div>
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
    // Relies on `open` having set the change, which holds because the buttons are inside the
    // dialog.
    const { questionId, answerIndex, addition, saved } = this.change()!;
    const added = addition();
    // Reads the collection afresh on each call, so that the arguments below build on the answer as
    // it is at that moment.
    const stored = () => {
      const { answer, files = [] } = Questions.get(questionId)!.answers![answerIndex]!;
      return { text: answer ?? '', files };
    };
    // Must be read before the call, as the text against which an already stored addition is
    // recognised.
    const before = stored().text;
    // Hidden before the wait, so the form behind it can show that the save is in progress.
    this.confirmAnswerChangeModal().hide();
    await this.connection.callFromRecords('editAnswer', (withEdits) => {
      // With "A." before and " B" added, a stored "A. B" stays as it is, while "A. C" from
      // elsewhere becomes "A. C B".
      const { text, files } = stored();
      if (!withEdits) return [questionId, answerIndex, text, files, notifyPatient];
      // If the response to the save was lost, the addition may already be stored.
      const isStored = text.startsWith(before + added.text);
      // Compares files by `uuid`, so that a repeated attempt does not attach the same file twice.
      const missing = added.files.filter(({ uuid }) => !files.some((file) => file.uuid === uuid));
      const newText = isStored ? text : text + added.text;
      return [questionId, answerIndex, newText, [...files, ...missing], notifyPatient];
    });
    // Not reached if the call fails, so the caller keeps the typed text.
    saved();
  }, 'Răspunsul nu a putut fi modificat.');
}
