import { absoluteUrl } from '@model/deployment';
import type { Question } from '@model/records/question';

export type MediaSize = '150x150' | 'default';

/** Where a question's attachments are kept: a second-opinion copy reuses those of the question it copies. */
export function folderOf({ _id, type }: Question): string {
  // Its follow-ups have their own. Only the name of its kind tells one.
  const isFollowUp = /suplimentară/i.test(type?.name ?? '');
  return (!isFollowUp && type?.duplicateQuestionId) || _id;
}

/** The address of a question's attachment: of the file itself, or of a picture in the given size. */
export const mediaUrl = (folder: string, fileId: string, size?: MediaSize): string =>
  absoluteUrl(['media/questions', size, folder, fileId].filter(Boolean).join('/'));
