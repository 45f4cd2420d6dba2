import { absoluteUrl } from '@model/deployment';
import type { Question } from '@model/records/question';

export type MediaSize = '150x150' | 'default';

/** Returns the question id in the URLs of the attachments. A second opinion uses the original question's files. */
export function folderOf({ _id, type }: Question): string {
  const isFollowUp = /suplimentară/i.test(type?.name ?? '');
  return (!isFollowUp && type?.duplicateQuestionId) || _id;
}

export const mediaUrl = (folder: string, fileId: string, size?: MediaSize): string =>
  absoluteUrl(['media/questions', size, folder, fileId].filter(Boolean).join('/'));
