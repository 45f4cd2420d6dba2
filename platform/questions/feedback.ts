/*
 * Stores patients' feedback on answers and keeps the testimonials in doctors' profiles in step
 * with it. The feedback on the question is the source, and a testimonial is a copy of selected
 * fields, identified by questionId and answerIndex. Every change rebuilds that copy.
 */
import type { DoctorTestimonial } from '../../model/records/doctor-profile';
import type { AnswerFeedback, Question } from '../../model/records/question';
import { pick } from '../../model/rules/pick';
import type { Backend } from '../backend';
import { notAllowed } from '../ddp/handlers';
import { withOpinion } from '../doctors/activity';

const testimonialFields = [
  'createdAt',
  'nickname',
  'userFeedbackText',
  'enchantedFeedbackText',
  'visibleToAll',
  'feedbackImage',
] as const;

/** Returns the testimonial for the doctor's profile, if the feedback is positive, approved and contains a text. */
export function testimonialOf(
  { _id, answers }: Question,
  answerIndex: number,
): DoctorTestimonial | undefined {
  const feedback = answers?.[answerIndex]?.feedback;
  if (!feedback?.approved || !feedback.userFeedbackText || feedback.thumbsUpOrDown !== 'up') return undefined;
  return { questionId: _id, answerIndex, ...pick(feedback, testimonialFields) };
}

export function changeFeedback(
  { questions, users, now }: Backend,
  questionId: string,
  answerIndex: number,
  change: Partial<AnswerFeedback>,
): void {
  const answer = questions.get(questionId)?.answers?.[answerIndex];
  if (!answer) throw notAllowed();
  // The order matters: an existing createdAt wins over the current time, and the change wins over
  // both.
  const feedback = { createdAt: now(), ...answer.feedback, ...change };
  const changed = questions.update(questionId, ({ answers }) => ({
    answers: answers!.map((other) => (other === answer ? { ...answer, feedback } : other)),
  }))!;

  const { doctorProfile } = users.get(answer.doctorId) ?? {};
  if (!doctorProfile) return;
  // The old testimonial is taken out first, so a repeated change doesn't duplicate it, and
  // withdrawn approval removes it.
  const others = (doctorProfile.feedbacks ?? []).filter(
    (known) => known.questionId !== questionId || known.answerIndex !== answerIndex,
  );
  // If there is no testimonial, the empty array disappears in flat().
  const feedbacks = [...others, testimonialOf(changed, answerIndex) ?? []].flat();
  // withOpinion receives the feedback from before and after the change, so it must get
  // answer.feedback, not the updated record's.
  users.update(answer.doctorId, {
    doctorProfile: { ...withOpinion(doctorProfile, answer.feedback, feedback), feedbacks },
  });
}

/** Removes a deleted question's testimonials, because its doctors could no longer hide them. */
export function removeTestimonials({ users }: Backend, { _id, answers = [] }: Question): void {
  for (const { doctorId } of answers) {
    const { doctorProfile } = users.get(doctorId) ?? {};
    if (!doctorProfile?.feedbacks) continue;
    const feedbacks = doctorProfile.feedbacks.filter(({ questionId }) => questionId !== _id);
    users.update(doctorId, { doctorProfile: { ...doctorProfile, feedbacks } });
  }
}
