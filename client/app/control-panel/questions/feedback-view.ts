/*
 * Shows the patient feedback on a question's answers and lets an administrator correct it, ignore
 * it, show or hide it in the doctor's profile, and manage a picture made from the first answer's
 * feedback. `edited` holds the state of the correction: `editFeedback` sets it, the form follows
 * the feedback at that index, and `updateFeedback` clears it after a save. The picture belongs to
 * the first answer, so a correction there also has to deal with an existing or half-drawn picture.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/connection-errors';
import { testimonialPicture } from '@app/doctor-profile/testimonial-picture';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { KV_MODAL } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import type { Question } from '@model/records/question';
import { feedbackDecisions } from '../shared/feedback-decisions';
import { StoredSwitch } from '../stored-switch';
import { QuestionDialog } from './question-dialog';

/**
 * Returns an empty object if the question, the index, the answer or its feedback is missing, so
 * callers can destructure the result without checks. An undefined index finds no answer.
 */
const feedbackOf = (question: Question | undefined, answerIndex: number | undefined) =>
  question?.answers?.[answerIndex!]?.feedback ?? {};

const natures = { up: 'pozitiv', down: 'negativ' };

@Component({
  selector: 'feedback-view',
  templateUrl: './feedback-view.html',
  styles: `
    section + section {
      margin-top: 1.25rem;
      padding-top: 1.25rem;
      border-top: 1px solid var(--line);
    }
    time {
      display: block;
      margin-bottom: 0.5rem;
      color: var(--muted);
    }
    .text {
      white-space: pre-line;
    }
    .form-actions {
      justify-content: flex-start;
      margin-top: 1rem;
    }
    img {
      display: block;
      width: 20rem;
      max-width: 100%;
      height: auto;
      margin-top: 1rem;
    }
  `,
  imports: [BusyDirective, DatePipe, FormField, ReactiveFormsModule, StoredSwitch, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeedbackViewComponent extends QuestionDialog {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  protected readonly decisions = feedbackDecisions({
    // After the feedback is ignored, the dialog closes unless a correction is being edited,
    // because closing would interrupt that work.
    onIgnored: (questionId) => {
      if (this.edited() === undefined) this.close(questionId);
    },
  });
  protected readonly picture = testimonialPicture(() => this.questionId()!);
  protected readonly first = computed(() => feedbackOf(this.question(), 0));

  protected readonly title = computed(() => {
    // Missing parts drop out: 'down' with `ignored` set gives "Feedback negativ (ignorat)", and no
    // feedback at all gives just "Feedback".
    const { thumbsUpOrDown, ignored } = this.first();
    return ['Feedback', thumbsUpOrDown && natures[thumbsUpOrDown], ignored && '(ignorat)']
      .filter(Boolean)
      .join(' ');
  });

  /** The index of the answer whose feedback is being edited. */
  protected readonly edited = signal<number | undefined>(undefined);
  /** The stored correction when editing began. The form starts with the patient's own text, and takes over only newer ones. */
  private formerCorrection?: string;
  protected readonly form = new FormGroup({ text: textControl(), nickname: textControl() });

  constructor() {
    super();
    followRecord(this.form, () => {
      const feedback = feedbackOf(this.question(), this.edited());
      const { userFeedbackText = '', enchantedFeedbackText = '', nickname = '' } = feedback;
      // If the stored correction was "B" when editing began, `isNew` is false and the form gets
      // the patient's own text. If the stored correction then becomes "C", `isNew` turns true and
      // the form gets "C". An empty correction falls back to the patient's text.
      const isNew = enchantedFeedbackText !== this.formerCorrection;
      return { text: (isNew && enchantedFeedbackText) || userFeedbackText, nickname };
    });
  }

  override open(questionId: string): void {
    // Leaves the editing state of the question shown before, as its answer index would mean a
    // different answer here.
    this.edited.set(undefined);
    super.open(questionId);
  }

  protected editFeedback(answerIndex: number): void {
    this.form.reset();
    // This is a plain field, so changing it triggers nothing by itself. It is set before `edited`,
    // the signal that the form's source reads, so that the source compares with the right
    // correction.
    this.formerCorrection = feedbackOf(this.question(), answerIndex).enchantedFeedbackText;
    this.edited.set(answerIndex);
  }

  protected readonly updateFeedback = this.action(async (questionId) => {
    // The index and the form values are read before the first await, so later typing or another
    // opened question can't change what is sent.
    const answerIndex = this.edited()!;
    const written = this.form.getRawValue();
    // Delete the picture first, so that it never shows the former text and nickname after the correction.
    const isBeingDrawn = this.picture.generate.isBusy();
    if (answerIndex === 0 && (this.first().feedbackImage || isBeingDrawn)) {
      // Wait for the picture that is being drawn: `generate` doesn't start a second one.
      if (isBeingDrawn) await this.picture.generate();
      // If this call fails, the correction below isn't sent, so the old picture and the old text
      // stay together.
      await this.connection.call('deleteFeedbackImage', questionId);
    }
    await this.connection.call('updateFeedback', questionId, written.text, written.nickname, answerIndex);
    // During the calls the administrator may have opened another question or answer. The form then
    // belongs to that one and must not be marked as saved or closed.
    if (this.questionId() !== questionId || this.edited() !== answerIndex) return;
    markSaved(this.form, written);
    // Editing ends only if the form is pristine after `markSaved`; otherwise it stays open with
    // what was typed.
    if (this.form.pristine) this.edited.set(undefined);
  }, 'Feedback-ul nu a putut fi modificat.');

  protected initFeedbackImage(): void {
    if (this.first().userFeedbackText) void this.picture.generate();
  }

  protected deleteFeedbackImage(): void {
    if (this.first().feedbackImage) void this.picture.remove();
  }

  protected readonly displayFeedback = (answerIndex: string, isShown: boolean) => {
    const { _id, answers = [] } = this.question()!;
    const { doctorId } = answers[Number(answerIndex)]!;
    return this.connection
      .call('displayFeedbackInDoctorProfile', _id, doctorId, isShown, Number(answerIndex))
      .catch((error) => {
        // A refusal by the server ends here with a toast. Other errors are thrown again, so the
        // caller of `displayFeedback` has to handle them.
        if (!isRefused(error)) throw error;
        this.toasts.error('A aparut o eroare iar feedback-ul nu s-a actualiat');
      });
  };
}
