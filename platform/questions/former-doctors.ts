import type { Question } from '../../model/records/question';

/** What changes about a question that these doctors get, be it once more. */
export const withDoctors = (
  { assignedDoctors = [], formerDoctors }: Question,
  doctorIds: readonly string[],
  assignedAt: Date,
): Partial<Question> => ({
  assignedDoctors: [...assignedDoctors, ...doctorIds.map((doctorId) => ({ doctorId, assignedAt }))],
  formerDoctors: formerDoctors?.filter((former) => !doctorIds.includes(former)),
});

/** What changes about a question once a doctor no longer has it. */
export const withoutDoctor = (
  { assignedDoctors = [], formerDoctors = [], acceptedBy }: Question,
  doctorId: string,
): Partial<Question> => ({
  assignedDoctors: assignedDoctors.filter((assigned) => assigned.doctorId !== doctorId),
  formerDoctors: [...formerDoctors.filter((former) => former !== doctorId), doctorId],
  ...(acceptedBy === doctorId && { acceptedBy: undefined, acceptedAt: undefined }),
});
