import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, leavingKey } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import { ConversationStore } from '../conversation-store';
import { additionKey, AnswerDraft, unsentDraft } from './answer-draft';

/** The reading doctor's own answer to the open question: from taking it to what is still to be added. */
@Injectable()
export class OwnAnswer {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly store = inject(ConversationStore);
  private readonly questionId = this.store.questionId;

  private readonly sent = computed(() =>
    this.store.question().answers?.find(({ doctorId }) => doctorId === this.store.userId()),
  );
  /** Something that was written for the patient, and can only be added to the sent answer. */
  readonly hasAddition = signal(!!untracked(() => this.addition()));
  /** An answer went out from this screen. */
  readonly hasJustAnswered = signal(false);

  /** The doctor has taken it on this screen, and goes on to the answer. */
  readonly isToAnswer = signal(false);

  /** There is a place to write it, or to add to it. */
  readonly hasField = computed(() => this.store.shows('composer') || this.store.shows('answerEdit'));

  /** The doctor takes the question. What is accepted on this device is answered from an empty page. */
  readonly acceptQuestion = userAction(async () => {
    this.goOnToAnswer();
    await createOnce(
      () => this.connection.call('acceptQuestion', this.questionId),
      () => this.store.question().acceptedBy === this.store.userId(),
    );
  }, 'Întrebarea nu a putut fi acceptată.');

  /** The question is the doctor's without a press, once the doctor has seen it. */
  acceptSeenQuestion(): void {
    this.goOnToAnswer();
    this.connection.trace('acceptQuestion', this.questionId);
  }

  private goOnToAnswer(): void {
    const { questionId } = this;
    this.isToAnswer.set(true);
    if (!this.drafts.read(questionId)) this.drafts.write(questionId, { answer: '', pictures: [] });
    this.analytics.segmentTrack('Accept Question', { questionId, question: this.store.question() });
  }

  /** An answer that the platform has needs no draft. What this device holds besides is not lost. */
  keepUnsentText(): void {
    const unsent = unsentDraft(this.drafts, this.questionId, this.sent());
    this.drafts.remove(this.questionId, leavingKey(this.questionId));
    if (!unsent) return;
    const answer = unsent.answer && `\n\n${unsent.answer.trim()}`;
    this.drafts.write(additionKey(this.questionId), { ...unsent, answer });
    this.hasAddition.set(true);
  }

  /** What was being added to the sent answer on this device. */
  addition(): AnswerDraft | undefined {
    const sent = this.sent();
    return sent && unsentDraft(this.drafts, additionKey(this.questionId), sent);
  }

  /** What the patient doesn't have, and may never get: somebody else may answer by now. */
  unsentText(): string {
    const isDoctor = this.store.role() === 'doctor';
    const unsent = this.sent() ? this.addition() : unsentDraft(this.drafts, this.questionId);
    return (isDoctor && unsent?.answer.trim()) || '';
  }
}
