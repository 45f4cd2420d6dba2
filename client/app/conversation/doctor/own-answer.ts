import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import { ConversationStore } from '../conversation-store';
import { additionKey, unsentText } from './answer-draft';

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
  /** An answer went out from this screen. */
  readonly hasJustAnswered = signal(false);

  /** The question as it was when the doctor opened it. */
  readonly questionAtFirst = untracked(this.store.question);
  /** The doctor has taken it on this screen, and goes on to the answer. */
  readonly isToAnswer = signal(false);

  /** The doctor takes the question. What is accepted on this device is answered from an empty page. */
  readonly acceptQuestion = userAction(async () => {
    this.goOnToAnswer();
    await this.connection.call('acceptQuestion', this.questionId);
  }, 'Întrebarea nu a putut fi acceptată.');

  /** The question is the doctor's without a press, once the doctor has seen it. */
  acceptSeenQuestion(): void {
    this.goOnToAnswer();
    this.connection.callUnlessImpersonating('acceptQuestion', this.questionId);
  }

  private goOnToAnswer(): void {
    const { questionId } = this;
    this.isToAnswer.set(true);
    if (!this.drafts.read(questionId)) this.drafts.write(questionId, { answer: '', pictures: [] });
    this.analytics.segmentTrack('Accept Question', { questionId, question: this.store.question() });
  }

  /** The drafts that can't be sent from here any more. */
  private unsentKeys(): string[] {
    if (this.store.role() !== 'doctor' || this.store.shows('composer')) return [];
    const addition = this.store.shows('answerEdit') ? [] : [additionKey(this.questionId)];
    return [this.questionId, ...addition];
  }

  /** What they hold, as far as the patient doesn't have it. */
  unsentText(): string {
    const texts = this.unsentKeys().map((key) => unsentText(this.drafts, key, this.sent()?.answer));
    return texts.filter(Boolean).join('\n\n');
  }

  forgetUnsentText(): void {
    this.drafts.remove(...this.unsentKeys());
  }

  /** An answer that the platform has needs no draft. */
  forgetSentText(): void {
    if (!unsentText(this.drafts, this.questionId, this.sent()?.answer)) this.drafts.remove(this.questionId);
  }
}
