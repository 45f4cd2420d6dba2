/*
 * Lets a patient change the title, description and attachments of a question that was already
 * sent. The form starts from the stored record and follows it, while unsaved texts and pictures
 * are kept in two separate drafts. Saving merges the patient's texts with the current record and
 * adds the uploaded files to those stored. Both drafts are discarded after a successful save or on
 * closing, and `closed` then tells the parent to remove the form.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  output,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { followRecord, formValue } from '@app/kit/form/form-value';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { keepFormDraft } from '@app/services/keep-form-draft';
import { analyticsAction } from '@app/services/analytics-fields';
import { MEGABYTE } from '@app/services/uploads/file-checks';
import { FilePicker } from '@app/services/uploads/file-picker';
import { descriptionControl, titleControl } from '@app/services/question-rules';
import { userAction } from '@app/services/user-action';
import { absoluteUrl } from '@model/deployment';
import type { QuestionFile } from '@model/records/question';
import { awaitsAnswer } from '@model/rules/awaited-answers';
import { mergeWhenSent } from '@model/rules/three-way-merge';
import { longestText } from '@model/rules/price-lines';
import { isSameText } from '@model/rules/same-text';
import { MAX_ATTACHMENT_SIZE_MB, MAX_ATTACHMENTS } from '@model/tables/question-kinds';
import { TITLE_MAX_CHARS } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';
import { messageFiles } from '../message-files';
import { SentCopies } from '../sent-copies';
import { UnsentText } from '../unsent-text';
import { SlotField } from './slot-field';

/**
 * Question `q1` gives `q1-edit`. Exported so that other code can find the same draft of the texts.
 */
export const changesKey = (questionId: string): string => `${questionId}-edit`;

@Component({
  selector: 'question-edit',
  templateUrl: './question-edit.html',
  imports: [
    BusyDirective,
    AttachedImagesComponent,
    FilePicker,
    FormField,
    ReactiveFormsModule,
    RouterLink,
    SlotField,
    TranslatePipe,
    UnsentText,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionEdit {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly store = inject(ConversationStore);

  readonly closed = output();

  protected readonly question = this.store.question;
  protected readonly isMeeting = !!this.question().isVideoMeeting;
  /**
   * Calls don't need a description, so the form below leaves out the `required` rule for them.
   */
  protected readonly isCall = this.isMeeting || !!this.question().remoteConsultation;
  protected readonly titleLimit = TITLE_MAX_CHARS;
  /**
   * Calculated once, when the component is created, and used both for the validator and for
   * `isFull`.
   */
  protected readonly limit = longestText(
    this.question().type ?? {},
    this.question().type?.isForVirtualPractice,
    { patient: this.store.user()?.patientProfile, now: currentTime() },
  );

  protected readonly editQuestionForm = new FormGroup({
    title: titleControl(this.question().title),
    description: descriptionControl(this.question().description, [
      ...(this.isCall ? [] : [Validators.required]),
      Validators.maxLength(this.limit),
    ]),
  });
  protected readonly value = formValue<{ title: string; description: string }>(this.editQuestionForm);
  protected readonly isFull = computed(() => this.value().description.length >= this.limit);

  protected readonly largest = MAX_ATTACHMENT_SIZE_MB;
  protected readonly files = messageFiles(this.store.questionId, { limit: this.largest * MEGABYTE });
  protected readonly room = computed(() => MAX_ATTACHMENTS - (this.question().files?.length ?? 0));
  protected readonly maxFiles = MAX_ATTACHMENTS;

  /**
   * `submitQuestionUpdate` is a field that is initialized further down, so it can only be read
   * inside a function that runs later. The picture draft below relies on the same.
   */
  private readonly textDraft = keepFormDraft(this.editQuestionForm, changesKey(this.store.questionId), () =>
    this.submitQuestionUpdate.isBusy(),
  );

  private readonly picturesKey = `${this.store.questionId}-edit-pictures`;
  private readonly pictureDraft = keepDraft(
    () => this.picturesKey,
    () => (this.submitQuestionUpdate.isBusy() ? undefined : { pictures: this.files.drafted() }),
  );

  private readonly copies = inject(SentCopies);
  protected readonly waitingCopies = computed(() => this.copies.others().filter(awaitsAnswer));

  /**
   * Gives empty strings for missing texts. It is a function, so that the comparison, the form and
   * the merge each read the question as it is at that moment.
   */
  private readonly stored = () => {
    const { title = '', description = '' } = this.question();
    return { title, description };
  };

  /**
   * True if either text differs from the record or an upload hasn't been saved. An upload alone is
   * enough, even with unchanged texts.
   */
  readonly hasUnsavedChanges = computed(() => {
    const [value, stored] = [this.value(), this.stored()];
    const isSaved =
      isSameText(value.title, stored.title) && isSameText(value.description, stored.description);
    return !isSaved || !this.files.uploads.isEmpty();
  });

  constructor() {
    this.copies.load();
    this.files.restore(inject(Drafts).read<{ pictures: QuestionFile[] }>(this.picturesKey)?.pictures);
    // A follow-up has the same title as the previous question, so the title can't be changed.
    if (this.question().parentId) this.editQuestionForm.controls.title.disable();
    followRecord(this.editQuestionForm, this.stored);
    // Closes the form when the store no longer offers editing, for example after the question
    // changed. A description that the patient has edited keeps it open, so that the text isn't
    // lost. `dirty` isn't a signal, so typing alone doesn't run this again.
    effect(() => {
      const isTooLate = !this.store.shows('questionEdit');
      if (isTooLate && !this.editQuestionForm.controls.description.dirty) this.closed.emit();
    });
  }

  private discard(): void {
    this.textDraft.discard();
    this.pictureDraft.discard();
  }

  /**
   * Closing gives up the changes, so the drafts go first; otherwise they would be restored the
   * next time.
   */
  protected close(): void {
    this.discard();
    this.closed.emit();
  }

  protected readonly submitQuestionUpdate = userAction(async () => {
    if (this.editQuestionForm.invalid) return showErrors(this.editQuestionForm, this.element);
    const { questionId } = this.store;
    // `getRawValue` includes the title even if it is disabled, as it is for follow-ups; the plain
    // form value would omit it.
    const texts = mergeWhenSent(this.editQuestionForm.getRawValue(), this.stored);
    const added = this.files.uploads.files();
    this.analytics.log(
      'ClickSubmitQuestionUpdate',
      analyticsAction`Link: ${{ page: absoluteUrl(`conversations/${questionId}`) }}`,
    );
    // The arguments are built in a callback that reads the question at that moment, so files
    // stored since the click are included.
    await this.connection.callFromRecords('editQuestion', (withEdits) => {
      const { title, description } = texts(withEdits);
      const { files = [] } = this.question();
      // If the response to the last save was lost, the added files may already be stored.
      const missing = added.filter(({ uuid }) => withEdits && !files.some((file) => file.uuid === uuid));
      // The list contains the stored files first and then the missing ones. With `a` stored and
      // `a` and `b` added, only `b` is missing, so `a` and `b` are sent without a duplicate. If
      // `withEdits` is false, just the stored files are listed.
      return [questionId, title, description, [...files, ...missing]];
    });
    // Reached only if the call succeeded, so a failed save leaves the drafts in place for another
    // attempt.
    this.discard();
    return () => this.closed.emit();
  }, 'Întrebarea nu a putut fi modificată.');
}
