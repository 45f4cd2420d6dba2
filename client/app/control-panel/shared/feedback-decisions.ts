/*
 * Bundles the server calls by which an administrator approves or ignores a patient's feedback on
 * an answer. Both approvals end in the same step, which tells the administrator whether the doctor
 * was notified and then runs the caller's callback. Ignoring has its own toast and callback.
 */
import { inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { errorReasonToast, userAction } from '@app/services/user-action';
import type { Question } from '@model/records/question';

/**
 * Call it in an injection context, such as a field initializer, because it injects its services
 * immediately.
 */
export function feedbackDecisions({
  onApproved,
  onIgnored,
}: { onApproved?(): unknown; onIgnored?(questionId: string): unknown } = {}) {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);

  // The flag is the result of the server call. The callback runs with either value, and also after
  // an approval is withdrawn, so lists can refresh in each case.
  const showOutcome = async (isDoctorNotified: boolean) => {
    if (isDoctorNotified) toasts.success('', 'Doctorul a fost notificat');
    await onApproved?.();
  };
  const showError = errorReasonToast('A aparut o eroare neprevazuta la aprobarea feedbackului!');

  return {
    /** Approves the patient's text, or withdraws the approval. */
    approveFeedback: userAction(async (question: Question, answerIndex: number, isApproved: boolean) => {
      const { _id, title = '' } = question;
      // The index must point to an existing answer, since the assertions only silence the
      // compiler.
      const { doctorId, feedback } = question.answers![answerIndex]!;
      // Hide the text first, so that a later approval doesn't publish it immediately.
      if (feedback?.visibleToAll)
        await connection.call('displayFeedbackInDoctorProfile', _id, doctorId, false, answerIndex);
      await showOutcome(
        await connection.call('approveFeedback', _id, isApproved, doctorId, title, answerIndex),
      );
    }, showError),
    /** Approves the patient's thumb up or down, or withdraws the approval. */
    toggleThumbApproval: userAction(async (question: Question, answerIndex: number, isApproved: boolean) => {
      const { doctorId } = question.answers![answerIndex]!;
      await showOutcome(
        await connection.call('toggleThumbApproval', question._id, doctorId, isApproved, answerIndex),
      );
    }, showError),
    ignoreFeedback: userAction(
      async (questionId: string, answerIndex: number) => {
        // The toast and the callback wait for the server, so a failed call leaves the caller's
        // list as it was.
        await connection.call('ignoreFeedback', questionId, answerIndex);
        toasts.success('', 'Feedback-ul a fost ignorat');
        await onIgnored?.(questionId);
      },
      () => toasts.error('A aparut o eroare neprevazuta la ignorarea feedbackului!'),
    ),
  };
}
