import { effect, inject, untracked } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts } from '@app/services/drafts';
import { ConversationStore } from './conversation-store';
import { VideoMeeting } from './video-meeting';

/** What follows from opening a question, without a press. */
export function visitQuestion(): void {
  const store = inject(ConversationStore);
  const connection = inject(PlatformConnection);
  const analytics = inject(AnalyticsService);
  const drafts = inject(Drafts);
  const meeting = inject(VideoMeeting);
  const { questionId } = store;

  const visit = effect(() => {
    if (!store.isComplete()) return;
    visit.destroy();
    untracked(() => {
      const { answers = [], owner, seenByDoctorsArray = [] } = store.question();
      const userId = store.userId();
      if (owner === userId) {
        store.isReadAgain.set(answers.length > 0 && answers.every(({ seen }) => seen));
        answers.forEach(({ seen }, index) => {
          if (seen) return;
          connection.notify('markAnswerSeen', questionId, index);
          analytics.segmentTrack('View Answer', { questionId });
        });
      } else if (
        store.role() === 'doctor' &&
        !seenByDoctorsArray.some(({ doctorId }) => doctorId === userId)
      ) {
        connection.notify('markQuestionSeenByDoctor', questionId);
        analytics.segmentTrack('View Question', { questionId });
      }
    });
  });

  // A clarification goes on with the doctor who asked for it; after a meeting the doctor owes the letter.
  const acceptance = effect(() => {
    const isAcceptedAnyway = store.question().isFreeClarification || meeting.status() === 'meetingExpired';
    if (!store.isComplete() || !store.shows('acceptOrRefuse') || !isAcceptedAnyway) return;
    acceptance.destroy();
    untracked(() => void store.acceptQuestion());
  });

  // An answer that the platform has needs no draft, whichever way it got there.
  effect(() => {
    if (store.hasWritten()) untracked(() => drafts.remove(questionId));
  });
}
