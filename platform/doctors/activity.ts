/*
 * Keeps the figures on a doctor's profile that come from answers and from patients' opinions.
 * `countAnswer` writes its result to the users itself, whereas `withOpinion` returns a changed
 * profile that the caller has to store. Both update running totals instead of recounting, so each
 * must run once per event.
 */
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { AnswerFeedback, Question } from '../../model/records/question';
import type { Backend } from '../backend';

/** A doctor's mean response time depends mostly on this many recent answers. */
const RECENT_ANSWERS = 20;
/** Share of thumbs up from which a doctor gets the badge for excellent feedback. */
const EXCELLENT = 0.9;

/**
 * An answer that requires a free clarification doesn't count as help yet.
 */
const hasHelped = ({ answers = [] }: Question, doctorId: string): boolean =>
  answers.some((answer) => answer.doctorId === doctorId && !answer.freeClarificationRequired);

export function countAnswer({ users, questions, now }: Backend, question: Question, doctorId: string): void {
  const { doctorProfile } = users.get(doctorId) ?? {};
  if (!doctorProfile) return;
  const { activity, badges } = doctorProfile;
  const { _id, owner, assignedAt, isVideoMeeting, remoteConsultation } = question;
  // A patient counts once per doctor. The current question is left out of the search, so the
  // result is the same whether or not its new answer is already stored.
  const isKnown = questions.findOne(
    (other) => other.owner === owner && other._id !== _id && hasHelped(other, doctorId),
  );
  const helped = (activity?.helped ?? 0) + (isKnown ? 0 : 1);

  const former = badges?.fastResponses?.meanResponseTime;
  // Stays unset for meetings and remote consultations, whose timing says nothing about how fast a
  // doctor writes.
  const taken =
    assignedAt && !isVideoMeeting && !remoteConsultation && now().getTime() - assignedAt.getTime();
  // Moves the mean towards the new time by a share that shrinks to 1/20. With `helped` at 3, a
  // former mean of 40 and a new time of 80, it becomes 40 + 40 / 4 = 50. If one of the two values
  // is missing, the other is used.
  const meanResponseTime =
    former && taken ? former + (taken - former) / Math.min(helped + 1, RECENT_ANSWERS) : taken || former;
  users.update(doctorId, {
    doctorProfile: {
      ...doctorProfile,
      activity: { ...activity, helped },
      badges: { ...badges, manyPatients: { noPatients: helped }, fastResponses: { meanResponseTime } },
    },
  });
}

export function withOpinion(
  profile: DoctorProfile,
  before: AnswerFeedback | undefined,
  after: AnswerFeedback,
): DoctorProfile {
  const { activity, badges } = profile;
  const counts = (feedback: AnswerFeedback | undefined, thumb: 'up' | 'down') =>
    Number(!!feedback?.thumbApproved && feedback.thumbsUpOrDown === thumb);
  // Works with differences, so a changed opinion is moved, not added: an approved thumbs up that
  // becomes an approved thumbs down gives -1 and +1. A thumb that isn't approved counts as 0.
  const [ups, downs] = (['up', 'down'] as const).map((thumb) => counts(after, thumb) - counts(before, thumb));
  if (!ups && !downs) return profile;
  const thumbsUps = (activity?.thumbsUps ?? 0) + ups!;
  const thumbsDowns = (activity?.thumbsDowns ?? 0) + downs!;
  // Without any thumbs, 0 / 0 is NaN, which `|| 0` turns into 0.
  const thumbsRatio = thumbsUps / (thumbsUps + thumbsDowns) || 0;
  return {
    ...profile,
    activity: { ...activity, thumbsUps, thumbsDowns },
    badges: { ...badges, greatFeedback: { thumbsRatio, enabled: thumbsRatio >= EXCELLENT } },
  };
}
