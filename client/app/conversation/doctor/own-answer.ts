import { computed, inject, Injectable, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import { ConversationStore } from '../conversation-store';
import { additionKey, AnswerDraft, QuestionContent, unsentText } from './answer-draft';

@Injectable()
export class OwnAnswer {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly store = inject(ConversationStore);
  private readonly questionId = this.store.questionId;

  /** The doctor's answers to this question and the previous ones, as one text. */
  private readonly sentTexts = computed(() =>
    [...this.store.previousQuestions(), this.store.question()]
      .flatMap(({ answers = [] }) => answers)
      .filter(({ doctorId }) => doctorId === this.store.userId())
      .map(({ answer }) => answer)
      .join('\n\n'),
  );
  readonly hasJustAnswered = signal(false);

  readonly questionAtFirst: QuestionContent =
    this.drafts.read<AnswerDraft>(this.questionId)?.read ?? this.store.question();
  /** True if the answer form should get the focus when it opens. */
  readonly isToAnswer = signal(false);

  readonly acceptQuestion = userAction(async () => {
    // Store the draft before the call, because the answer form may open before the response.
    this.goOnToAnswer();
    await this.connection.call('acceptQuestion', this.questionId);
  }, 'Întrebarea nu a putut fi acceptată.');

  acceptAutomatically(): void {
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

  /** Returns the storage keys of the doctor's drafts in this conversation, except those in an open form. */
  unsentKeys(): string[] {
    const { questionId, store } = this;
    if (store.role() !== 'doctor') return [];
    const earlier = store.previousQuestions().map(({ _id }) => _id);
    const answers = store.shows('composer') ? earlier : [...earlier, questionId];
    const additions = store.shows('answerEdit') ? earlier : [...earlier, questionId];
    return [...answers, ...additions.map(additionKey)];
  }

  unsentText(): string {
    const texts = this.unsentKeys().map((key) => unsentText(this.drafts, key, this.sentTexts()));
    return texts.filter(Boolean).join('\n\n');
  }

  removeUnsentDrafts(): void {
    this.drafts.remove(...this.unsentKeys());
  }

  removeSentDraft(): void {
    if (!unsentText(this.drafts, this.questionId, this.sentTexts())) this.drafts.remove(this.questionId);
  }
}
