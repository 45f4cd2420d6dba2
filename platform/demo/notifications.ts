/*
 * Derives a user's notifications from the questions instead of storing them separately. One
 * question can yield entries for its owner, one per answer, and for a doctor it was assigned to.
 */
import type { Question } from '../../model/records/question';
import type { User, UserNotification, UserNotifications } from '../../model/records/user';
import { doctorName } from '../../model/rules/doctor-title';
import { QuestionFacts, questionMessages, QuestionMessageName } from '../notifications/messages';

/**
 * The message builder returns a list, and its second element is used as the description. The cast
 * hides absent facts, so callers must pass whatever the chosen message reads.
 */
const told = (name: QuestionMessageName, about: Partial<QuestionFacts>): string =>
  questionMessages[name].ro(about as QuestionFacts)[1];

export function notificationsOf(user: User, questions: Question[], doctors: User[]): UserNotifications {
  const notifications = questions.flatMap((question): UserNotification[] => {
    const { _id, owner, title, assignedDoctors = [], answers = [], acceptedBy } = question;
    const link = `conversations/${_id}`;
    // The filter ignores the answer itself: it keeps all answers when the user owns the question,
    // and none otherwise.
    const answered = answers
      .filter(() => owner === user._id)
      .map(({ doctorId, createdAt, seen, freeClarificationRequired }) => ({
        description: told(freeClarificationRequired ? 'clarificationNeeded' : 'answered', {
          title,
          partner: doctorName(doctors.find((doctor) => doctor._id === doctorId)?.doctorProfile),
        }),
        createdAt,
        viewed: !!seen,
        link,
      }));
    // For a doctor, accepting the question counts as having viewed the notification.
    const assigned = assignedDoctors
      .filter(({ doctorId }) => doctorId === user._id)
      .map(({ assignedAt }) => ({
        description: told('asked', { title }),
        createdAt: assignedAt,
        viewed: acceptedBy === user._id,
        link,
      }));
    return [...answered, ...assigned];
  });
  // Newest first. Sorting in place is fine because flatMap built a new array, but an entry without
  // a date would throw here.
  notifications.sort((a, b) => b.createdAt!.getTime() - a.createdAt!.getTime());
  return {
    notifications,
    unAcknowledgedNotifications: notifications.filter(({ viewed }) => !viewed).length,
  };
}
