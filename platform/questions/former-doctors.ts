/*
 * Builds the changes that move doctors between a question's assigned and former lists; the caller
 * has to save them.
 */
import type { Question } from '../../model/records/question';

export const withDoctors = (
  { assignedDoctors = [], formerDoctors }: Question,
  doctorIds: readonly string[],
  assignedAt: Date,
): Partial<Question> => ({
  assignedDoctors: [...assignedDoctors, ...doctorIds.map((doctorId) => ({ doctorId, assignedAt }))],
  formerDoctors: formerDoctors?.filter((former) => !doctorIds.includes(former)),
});

/**
 * If the doctor who accepted is among those removed, the acceptance is cleared too. The Set keeps
 * doctors from being listed as former twice.
 */
export const withoutDoctors = (
  { assignedDoctors = [], formerDoctors = [], acceptedBy = '' }: Question,
  doctorIds: readonly string[],
): Partial<Question> => ({
  assignedDoctors: assignedDoctors.filter(({ doctorId }) => !doctorIds.includes(doctorId)),
  formerDoctors: [...new Set([...formerDoctors, ...doctorIds])],
  ...(doctorIds.includes(acceptedBy) && { acceptedBy: undefined, acceptedAt: undefined }),
});
