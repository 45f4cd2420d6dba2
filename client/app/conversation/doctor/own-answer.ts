import { computed, inject, Injectable, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import { ConversationStore } from '../conversation-store';
import { additionKey, unsentText } from './answer-draft';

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
  readonly hasJustAnswered = signal(false);

  readonly questionAtFirst = this.store.question();
  /** True if the answer form should get the focus when it opens. */
  readonly isToAnswer = signal(false);

  readonly acceptQuestion = userAction(async () => {
    this.goOnToAnswer();
    await this.connection.call('acceptQuestion', this.questionId);
  }, 'Întrebarea nu a putut fi acceptată.');

  acceptSeenQuestion(): void {
    this.goOnToAnswer();
    this.connection.callUnlessImpersonating('acceptQuestion', this.questionId);
  }

  private goOnToAnswer(): void {
    const { questionId } = this;
    this.isToAnswer.set(true);
    // Without a draft, the answer would start with the template of a medical letter.
    if (!this.drafts.read(questionId)) this.drafts.write(questionId, { answer: '', pictures: [] });
    this.analytics.segmentTrack('Accept Question', { questionId, question: this.store.question() });
  }

  /** Returns the storage keys of texts that the doctor can't send at the moment. */
  private unsentKeys(): string[] {
    if (this.store.role() !== 'doctor' || this.store.shows('composer')) return [];
    const addition = this.store.shows('answerEdit') ? [] : [additionKey(this.questionId)];
    return [this.questionId, ...addition];
  }

  unsentText(): string {
    const texts = this.unsentKeys().map((key) => unsentText(this.drafts, key, this.sent()?.answer));
    return texts.filter(Boolean).join('\n\n');
  }

  removeUnsentDrafts(): void {
    this.drafts.remove(...this.unsentKeys());
  }

  removeSentDraft(): void {
    if (!unsentText(this.drafts, this.questionId, this.sent()?.answer)) this.drafts.remove(this.questionId);
  }
}
