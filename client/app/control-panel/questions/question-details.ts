/*
 * Shows the full record of a question and lets an administrator add a file to it. The visible
 * button opens a hidden file input, whose change event starts `addFileToQuestion`. That method
 * keeps track of the running uploads, while `upload` does the three steps on the network.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { QuestionBubble } from '@app/conversation/question-bubble';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { takeChosenFile } from '@app/services/uploads/chosen-file';
import { sendFile } from '@app/services/uploads/send-file';
import { errorToast } from '@app/services/user-action';
import { newId } from '@model/rules/new-id';
import { RecordText } from '../shared/record-text';
import { QuestionDialog } from './question-dialog';

@Component({
  selector: 'question-details',
  template: `
    <kv-modal title="Detalii întrebare">
      <modal-content>
        @if (question(); as question) {
          <h2>{{ question.title }}</h2>
          <question-bubble [question]="question">
            <div class="form-actions">
              <input #chooser type="file" hidden (change)="addFileToQuestion(chooser)" />
              <button
                type="button"
                class="ui button"
                [busy]="awaiting().includes(question._id)"
                (click)="chooser.click()"
              >
                <i class="upload icon" aria-hidden="true"></i>
                Urcă fișier
              </button>
            </div>
          </question-bubble>
          <record-text [record]="question" />
        }
      </modal-content>
      <modal-actions>
        <button closesModal class="primary"><i class="check icon" aria-hidden="true"></i>Închide</button>
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    h2 {
      margin: 0 0 0.75rem;
    }
  `,
  imports: [BusyDirective, QuestionBubble, RecordText, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionDetailsComponent extends QuestionDialog {
  private readonly connection = inject(PlatformConnection);
  private readonly showError = errorToast('Fișierul nu a putut fi adăugat.');

  /** The ids of the questions for which a file is being uploaded. */
  protected readonly awaiting = signal<readonly string[]>([]);

  protected addFileToQuestion(chooser: HTMLInputElement): void {
    // Kept for the whole upload, so the file goes to this question even if the dialog is closed or
    // shows another one meanwhile.
    const questionId = this.questionId()!;
    const file = takeChosenFile(chooser);
    // Without a file there is nothing to upload, and the busy state must not start.
    if (!file) return;
    // The button is busy only if the list contains the shown question's id, so an upload for one
    // question doesn't block the button of another.
    this.awaiting.update((others) => [...others, questionId]);
    // The error is turned into a toast before `finally`, so the id leaves the list after a failure
    // too and the button can be used again.
    void this.upload(questionId, file)
      .catch(this.showError)
      .finally(() => this.awaiting.update((all) => all.filter((other) => other !== questionId)));
  }

  /**
   * The order matters: ask the server for an upload address, send the file there, then add it to
   * the question. If sending fails, the last call isn't made, so the question doesn't refer to a
   * file that never arrived.
   */
  private async upload(questionId: string, file: File): Promise<void> {
    // The same id goes into the storage path and into the final call. For question "Q" and file id
    // "F" the path is "questions/Q/F".
    const fileId = newId();
    const address = await this.connection.call(
      'getPresignedUrl',
      `questions/${questionId}/${fileId}`,
      file.type,
    );
    await sendFile(address, file, file.type);
    await this.connection.call('addImageByAdmin', questionId, 'files', fileId, file.type);
  }
}
