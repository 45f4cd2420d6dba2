import { afterNextRender, effect, inject, Injector, untracked } from '@angular/core';
import { isPageVisible } from '@app/data/page-visibility';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { WaitingQuestions } from '@app/services/waiting-questions';
import { ConversationStore } from './conversation-store';
import { OwnAnswer } from './doctor/own-answer';
import { VideoMeeting } from './video-meeting';

/** What follows from opening a question, without a press. */
export function visitQuestion(): void {
  const store = inject(ConversationStore);
  const own = inject(OwnAnswer);
  const connection = inject(PlatformConnection);
  const analytics = inject(AnalyticsService);
  const injector = inject(Injector);
  const waiting = inject(WaitingQuestions);
  const meeting = inject(VideoMeeting);
  const { questionId } = store;

  const isOpened = () => store.isComplete() && (store.role() !== 'doctor' || isPageVisible());
  onFirstValue(isOpened, () => {
    const { answers = [], owner, seenByDoctorsArray = [] } = store.question();
    const userId = store.userId();
    if (owner === userId) {
      store.isReadAgain.set(answers.length > 0 && answers.every(({ seen }) => seen));
    } else if (store.role() === 'doctor' && !seenByDoctorsArray.some(({ doctorId }) => doctorId === userId)) {
      connection.callUnlessImpersonating('markQuestionSeenByDoctor', questionId);
      analytics.segmentTrack('View Question', { questionId });
    }
  });

  // Also an answer that comes while the patient looks on is read.
  const told = new Set<number>();
  effect(() => {
    const { answers = [], owner } = store.question();
    if (!store.isComplete() || !isPageVisible() || owner !== store.userId()) return;
    untracked(() =>
      answers.forEach(({ seen }, index) => {
        if (seen || told.has(index)) return;
        told.add(index);
        connection.callUnlessImpersonating('markAnswerSeen', questionId, index);
        analytics.segmentTrack('View Answer', { questionId });
      }),
    );
  });

  // A clarification goes on with the doctor who asked for it; after a meeting the doctor owes the letter.
  const isAcceptedAnyway = () => store.question().isFreeClarification || meeting.isOver();
  onFirstValue(
    () => !store.holder() && store.isComplete() && store.shows('acceptOrRefuse') && isAcceptedAnyway(),
    () => own.acceptSeenQuestion(),
  );

  // The platform has the answer, whichever way it got there.
  effect(() => {
    if (!store.hasWritten()) return;
    untracked(() => {
      waiting.countAgain();
      // By then the composer has kept what was in it.
      afterNextRender(() => own.forgetSentText(), { injector });
    });
  });
}
