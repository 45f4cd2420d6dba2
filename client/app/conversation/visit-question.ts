import { effect, inject, untracked } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { ConversationStore } from './conversation-store';

/** Tells the platform once that the open question, or its answers, were read. */
export function visitQuestion(): void {
  const store = inject(ConversationStore);
  const connection = inject(PlatformConnection);
  const analytics = inject(AnalyticsService);
  const { questionId } = store;

  const visit = effect(() => {
    if (!store.isComplete()) return;
    visit.destroy();
    untracked(() => {
      const { answers = [], owner, seenByDoctorsArray = [] } = store.question();
      const userId = store.userId();
      if (owner === userId) {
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
}
