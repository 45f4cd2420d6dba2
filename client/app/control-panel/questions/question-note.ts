/*
 * Dialog in which an administrator writes the note of one question. Opening it clears the form and
 * hands the question id to the base class; the form then follows the note of the loaded record.
 * Saving sends the text to the server and closes the dialog only if nothing was typed in the
 * meantime.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { KV_MODAL } from '@app/kit/modal/modal';
import { QuestionDialog } from './question-dialog';

@Component({
  selector: 'question-note',
  template: `
    <kv-modal class="small" title="Adaugă o notă pentru intrebare" [isLocked]="saveNote.isBusy()">
      <modal-content>
        <div class="ui form" [formGroup]="form">
          <form-field
            labelInside
            label="Notă"
            placeholder=""
            hint="O citesc doar administratorii, nu și doctorul."
          >
            <textarea rows="6" formControlName="content"></textarea>
          </form-field>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui primary button" [busy]="saveNote" (click)="saveNote()">
          <i class="check icon" aria-hidden="true"></i>
          Salvează
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, FormField, ReactiveFormsModule, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionNoteComponent extends QuestionDialog {
  private readonly connection = inject(PlatformConnection);

  protected readonly form = new FormGroup({ content: new FormControl<string | null>(null) });

  constructor() {
    super();
    // Gives undefined while no question is loaded, and null content for a question without a note,
    // which leaves the field empty.
    followRecord(this.form, () => {
      const question = this.question();
      return question && { content: question.note?.content ?? null };
    });
  }

  override open(questionId: string): void {
    // Must come before the new question is opened: otherwise text typed for the previous question
    // could remain in the form and be saved to this one.
    this.form.reset();
    super.open(questionId);
  }

  /** Saves the note. The dialog stays open if the note was edited during the server call. */
  protected readonly saveNote = this.action(async (questionId) => {
    // Taken before the call, so that what gets marked as saved is the text that was sent. If the
    // call fails, the lines after it don't run and the dialog stays open with the text.
    const written = this.form.getRawValue();
    await this.connection.call('updateQuestionNote', questionId, written.content);
    markSaved(this.form, written);
    if (this.form.pristine) this.modal().hide();
  }, 'Nota nu a putut fi salvată.');
}
