import { inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { errorReasonToast, userAction } from '@app/services/user-action';
import type { Question } from '@model/records/question';

/** Creates the functions with which administrators approve or ignore a patient's feedback. */
export function feedbackDecisions({
  onApproved,
  onIgnored,
}: { onApproved?(): unknown; onIgnored?(questionId: string): unknown } = {}) {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);

  const tellOutcome = async (isDoctorTold: boolean) => {
    if (isDoctorTold) toasts.success('', 'Doctorul a fost notificat');
    await onApproved?.();
  };
  const tellRefusal = errorReasonToast('A aparut o eroare neprevazuta la aprobarea feedbackului!');
  const doctorOf = ({ answers = [] }: Question, answerIndex: number) => answers[answerIndex]!.doctorId;

  return {
    /** Shows the patient's text to the doctor, or hides the text if `isApproved` is false. */
    approveFeedback: userAction(async (question: Question, answerIndex: number, isApproved: boolean) => {
      const { _id, title = '' } = question;
      const doctorId = doctorOf(question, answerIndex);
      await tellOutcome(
        await connection.call('approveFeedback', _id, isApproved, doctorId, title, answerIndex),
      );
    }, tellRefusal),
    /** Shows the patient's thumb up or down to the doctor, or hides the thumb if `isApproved` is false. */
    toggleThumbApproval: userAction(async (question: Question, answerIndex: number, isApproved: boolean) => {
      const doctorId = doctorOf(question, answerIndex);
      await tellOutcome(
        await connection.call('toggleThumbApproval', question._id, doctorId, isApproved, answerIndex),
      );
    }, tellRefusal),
    ignoreFeedback: userAction(
      async (questionId: string, answerIndex: number) => {
        await connection.call('ignoreFeedback', questionId, answerIndex);
        toasts.success('', 'Feedback-ul a fost ignorat');
        await onIgnored?.(questionId);
      },
      () => toasts.error('A aparut o eroare neprevazuta la ignorarea feedbackului!'),
    ),
  };
}
