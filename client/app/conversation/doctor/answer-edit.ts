/*
 * Lets a doctor append text and files to an answer that has already been sent. The textarea holds
 * the sent text followed by the addition, and whatever lies beyond the length of the sent text
 * counts as the addition. Only that part is kept as a draft, which is read back when the form
 * opens and placed after the current sent text by an effect. Submitting checks the form and hands
 * callbacks to the confirmation dialog, which does the saving and then has this form discard the
 * draft and close.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { Drafts, keepDraft } from '@app/services/drafts';
import { FilePicker } from '@app/services/uploads/file-picker';
import { pdfEnding } from '@app/services/uploads/file-uploads';
import type { QuestionAnswer } from '@model/records/question';
import { ConversationStore } from '../conversation-store';
import { messageFiles } from '../message-files';
import { additionKey, AnswerDraft } from './answer-draft';
import { answerControl, answerErrors } from './answer-rules';
import { ConfirmAnswerChangeComponent } from './confirm-answer-change';
import { ReadonlyPrefix } from './readonly-prefix';

@Component({
  selector: 'answer-edit',
  template: `
    <form class="ui form" [formGroup]="form" (ngSubmit)="editAnswer()">
      <form-field labelInside label="Răspuns" [errors]="errors" [inert]="isSaving()">
        <textarea
          rows="10"
          formControlName="answer"
          [sentText]="sentText()"
          (refused)="canEditAnswer.set(!$event)"
          (keydown)="canEditAnswer.set($event.key !== 'Delete' || !!added())"
        ></textarea>
      </form-field>
      <attached-images [answer]="answer()" [questionId]="store.questionId" />
      <file-picker
        fieldId="addfileinput"
        [inert]="isSaving()"
        [uploads]="files.uploads"
        [max]="noLimit"
        [before]="answer().files?.length ?? 0"
        [label]="
          answer().files?.length
            ? 'Adaugă încă un fișier'
            : answer().freeClarificationRequired
              ? 'Adaugă fișier'
              : 'Adaugă fișier (rețetă, trimitere etc.)'
        "
        labelForMore="Adaugă încă un fișier"
        (chosen)="canEditAnswer.set(true); files.choose($event)"
      >
        @if (files.uploads.items().length) {
          <p id="sent-files" class="muted">După trimitere nu mai pot fi șterse.</p>
        }
      </file-picker>
      @if (!canEditAnswer()) {
        <div class="ui warning message refusal" role="alert">
          Nu se poate modifica răspunsul inițial, dar se pot adăuga informații suplimentare la final.
        </div>
      }
      <div class="form-actions">
        <button type="button" class="ui button" [disabled]="isSaving()" (click)="close()">
          <i class="remove icon" aria-hidden="true"></i> Anulează
        </button>
        <button
          id="saveButton"
          aria-describedby="sent-files"
          type="submit"
          class="ui primary button"
          [busy]="notice().sendAnswer"
          [disabled]="!files.uploads.areReady()"
        >
          <i class="check icon" aria-hidden="true"></i> Salvează
        </button>
      </div>
    </form>
    <confirm-answer-change />
  `,
  styles: `
    .refusal {
      position: sticky;
      bottom: 0.5rem;
      z-index: 1;
    }
    attached-images {
      margin-bottom: 1rem;
    }
  `,
  imports: [
    BusyDirective,
    AttachedImagesComponent,
    ConfirmAnswerChangeComponent,
    FilePicker,
    FormField,
    ReactiveFormsModule,
    ReadonlyPrefix,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerEdit {
  private readonly destroyRef = inject(DestroyRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly store = inject(ConversationStore);
  protected readonly notice = viewChild.required(ConfirmAnswerChangeComponent);
  /** Locks the form while saving, because text typed during this time would be lost. */
  protected readonly isSaving = computed(() => this.notice().sendAnswer.isBusy());

  readonly answer = input.required<QuestionAnswer>();
  /**
   * Position of the answer in the question's `answers`. The dialog uses it to look up the stored
   * answer, so it must belong to the same answer as `answer`.
   */
  readonly answerIndex = input.required<number>();
  readonly closed = output();

  /**
   * An answer without text counts as empty, so everything in the field is then an addition.
   */
  protected readonly sentText = computed(() => this.answer().answer ?? '');
  protected readonly form = new FormGroup({ answer: answerControl() });
  private readonly value = formValue<{ answer: string }>(this.form);
  /**
   * Cuts by length without comparing the text, so it is right only while the field begins with the
   * sent text. With "Repaus." sent (7 characters) and "Repaus. Multe lichide." in the field, this
   * gives " Multe lichide." including the leading space.
   */
  protected readonly added = computed(() => this.value().answer.slice(this.sentText().length));
  /**
   * The spread must come first, so that the message below replaces the shared one for the same
   * key.
   */
  protected readonly errors = {
    ...answerErrors,
    containsvirtualpracticelink:
      'Nu se poate include link către un cabinet virtual. Link-ul trebuie comunicat pe alte canale către pacienții tăi.',
  };
  /**
   * While false, the template shows the notice that the sent text can't be changed. Pressing
   * Delete without an addition or submitting nothing new turns it off; choosing a file or pressing
   * another key turns it on again.
   */
  protected readonly canEditAnswer = signal(true);
  protected readonly files = messageFiles(this.store.questionId, { nameOf: pdfEnding });
  /**
   * Angular templates can't reach the global `Infinity`, so the class has to offer it.
   */
  protected readonly noLimit = Infinity;

  /**
   * Stores the addition without the sent text, so that it can still be appended if the sent text
   * has changed by the time the draft is read.
   */
  private readonly kept = keepDraft(
    () => additionKey(this.store.questionId),
    (): AnswerDraft => ({ answer: this.added(), pictures: this.files.drafted() }),
  );

  constructor() {
    const { answer: added = '', pictures } =
      inject(Drafts).read<AnswerDraft>(additionKey(this.store.questionId)) ?? {};
    this.files.restore(pictures);
    // If the doctor sends text from another device, show the sent text above the unsent text.
    let before: string | undefined;
    // Only `sentText` is read outside `untracked`, so typing does not rerun this effect; a new
    // sent text does.
    effect(() => {
      const sent = this.sentText();
      untracked(() => {
        const { answer } = this.form.getRawValue();
        // If the page was closed before the response, the draft may already be part of the answer.
        const unsent = sent.trim().endsWith(added.trim()) ? '' : added;
        // The first run takes the stored draft, later runs take what follows the earlier sent
        // text. If "A." was sent, the field holds "A. B" and the sent text becomes "A. C", the
        // addition is " B" and the field becomes "A. C B".
        const addition = before === undefined ? unsent : answer.slice(before.length);
        // After the first run, a field that already starts with the new sent text stays as it is.
        // Once the addition in "A. B" has been saved, the sent text is "A. B" too, and setting the
        // field would repeat " B".
        if (before === undefined || !answer.startsWith(sent)) this.form.setValue({ answer: sent + addition });
        // Must come last, because the next run needs the length of the text that was in front of
        // the addition until then.
        before = sent;
      });
    });
  }

  /**
   * Serves both the cancel button and a finished save, so cancelling also drops the stored
   * addition.
   */
  protected close(): void {
    this.kept.discard();
    this.closed.emit();
  }

  protected editAnswer(): void {
    // The rules apply to the whole field, so the sent text counts towards the maximum length as
    // well.
    if (this.form.invalid) return showErrors(this.form, this.element);
    // Spaces alone are no addition, but a file without any text is enough.
    if (!this.added().trim() && !this.files.uploads.files().length) return this.canEditAnswer.set(false);
    this.notice().open({
      questionId: this.store.questionId,
      answerIndex: this.answerIndex(),
      addition: () => ({ text: this.added(), files: this.files.uploads.files() }),
      saved: () => {
        // The save is asynchronous and may finish after the form is gone. There is nothing left to
        // close then, but the draft must still go, or the saved text would remain stored as
        // unsent.
        if (!this.destroyRef.destroyed) this.close();
        else this.kept.discard();
      },
    });
  }
}
