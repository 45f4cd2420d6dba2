import { afterNextRender, DestroyRef, effect, inject, Injector, untracked } from '@angular/core';
import { isPageVisible } from '@app/data/page-visibility';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { WaitingQuestions } from '@app/services/waiting-questions';
import type { QuestionAnswer } from '@model/records/question';
import { ConversationStore } from './conversation-store';
import { OwnAnswer } from './doctor/own-answer';
import { VideoMeeting } from './video-meeting';

/** Runs the automatic actions after a question was opened, such as marking answers as read. */
export function visitQuestion(): void {
  const store = inject(ConversationStore);
  const ownAnswer = inject(OwnAnswer);
  const connection = inject(PlatformConnection);
  const analytics = inject(AnalyticsService);
  const injector = inject(Injector);
  const waiting = inject(WaitingQuestions);
  const meeting = inject(VideoMeeting);
  const { questionId } = store;

  const marked = new WeakSet<QuestionAnswer>();
  const markAnswersAsRead = () =>
    store.question().answers?.forEach((answer, index) => {
      if (answer.seen || marked.has(answer)) return;
      marked.add(answer);
      connection.callUnlessImpersonating('markAnswerSeen', questionId, index);
      analytics.segmentTrack('View Answer', { questionId });
    });
  const closed = new AbortController();
  inject(DestroyRef).onDestroy(() => closed.abort());

  const isOpened = () => store.isComplete() && isPageVisible();
  onFirstValue(isOpened, () => {
    const { answers = [], owner, seenByDoctorsArray = [] } = store.question();
    const userId = store.userId();
    if (owner === userId) {
      store.isReadAgain.set(answers.length > 0 && answers.every(({ seen }) => seen));
      markAnswersAsRead();
      // The patient may be away when a later answer arrives, so mark the answer as read only when the page is used.
      for (const event of ['pointerdown', 'wheel', 'keydown', 'click'])
        addEventListener(event, markAnswersAsRead, { capture: true, passive: true, signal: closed.signal });
    } else if (store.role() === 'doctor' && !seenByDoctorsArray.some(({ doctorId }) => doctorId === userId)) {
      connection.callUnlessImpersonating('markQuestionSeenByDoctor', questionId);
      analytics.segmentTrack('View Question', { questionId });
    }
  });

  const isAcceptedAnyway = () => store.question().isFreeClarification || meeting.isOver();
  onFirstValue(
    () => !store.holder() && store.isComplete() && store.shows('acceptOrRefuse') && isAcceptedAnyway(),
    () => ownAnswer.acceptAutomatically(),
  );

  // Delete the draft if its text was sent, even from another device.
  effect(() => {
    if (!store.hasWritten()) return;
    untracked(() => {
      waiting.countAgain();
      // Wait until the answer form has closed, because it saves its text then.
      afterNextRender(() => ownAnswer.removeSentDraft(), { injector });
    });
  });
}
