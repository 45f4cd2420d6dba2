import type { Question } from '../../model/records/question';

/** What changes about a question once a doctor no longer has it. */
export const withoutDoctor = (
  { assignedDoctors = [], formerDoctors = [], acceptedBy }: Question,
  doctorId: string,
): Partial<Question> => ({
  assignedDoctors: assignedDoctors.filter((assigned) => assigned.doctorId !== doctorId),
  formerDoctors: [...formerDoctors.filter((former) => former !== doctorId), doctorId],
  ...(acceptedBy === doctorId && { acceptedBy: undefined, acceptedAt: undefined }),
});
