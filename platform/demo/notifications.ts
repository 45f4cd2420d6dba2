import type { Question } from '../../model/records/question';
import type { User, UserNotification, UserNotifications } from '../../model/records/user';

const fullName = ({ doctorProfile }: User) =>
  `${doctorProfile?.prefix} ${doctorProfile?.firstName} ${doctorProfile?.lastName}`.trim();

/** What the platform has told the user about these questions. */
export function notificationsOf(user: User, questions: Question[], doctors: User[]): UserNotifications {
  const notifications = questions.flatMap((question): UserNotification[] => {
    const { _id, owner, title, assignedDoctors = [], answers = [], acceptedBy } = question;
    const link = `conversations/${_id}`;
    const answered = answers
      .filter(() => owner === user._id)
      .map(({ doctorId, createdAt, seen, freeClarificationRequired }) => ({
        description: `${fullName(doctors.find((doctor) => doctor._id === doctorId)!)} ${
          freeClarificationRequired ? 'îți cere detalii despre' : 'ți-a răspuns la'
        } „${title}”`,
        createdAt,
        viewed: !!seen,
        link,
      }));
    const assigned = assignedDoctors
      .filter(({ doctorId }) => doctorId === user._id)
      .map(({ assignedAt }) => ({
        description: `Ai primit o întrebare nouă: „${title}”`,
        createdAt: assignedAt,
        viewed: acceptedBy === user._id,
        link,
      }));
    return [...answered, ...assigned];
  });
  notifications.sort((a, b) => b.createdAt!.getTime() - a.createdAt!.getTime());
  return {
    notifications,
    unAcknowledgedNotifications: notifications.filter(({ viewed }) => !viewed).length,
  };
}
