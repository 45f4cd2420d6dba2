import { absoluteUrl } from '@model/deployment';
import type { Question } from '@model/records/question';

export type MediaSize = '150x150' | 'default';

/** Only the name of its kind tells a follow-up. */
export const isFollowUp = (question: Question | null | undefined): boolean =>
  /suplimentară/i.test(question?.type?.name ?? '');

/** A second-opinion copy reuses the attachments of the question it copies; its follow-ups have their own. */
export const mediaFolder = (
  questionId: string,
  duplicateQuestionId: string | null | undefined,
  isFollowUp: boolean,
): string => (duplicateQuestionId && !isFollowUp ? duplicateQuestionId : questionId);

export const folderOf = (question: Question): string =>
  mediaFolder(question._id, question.type?.duplicateQuestionId, isFollowUp(question));

/** The address of a question's attachment: of the file itself, or of a picture in the given size. */
export const mediaUrl = (folder: string, fileId: string, size?: MediaSize): string =>
  absoluteUrl(['media/questions', size, folder, fileId].filter(Boolean).join('/'));
