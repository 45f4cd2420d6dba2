import { absoluteUrl } from '@model/deployment';
import type { Question } from '@model/records/question';

export type MediaSize = '150x150' | 'default';

/** Returns the id of the question whose folder has the attachments: for a second opinion, the original question. */
export function folderOf({ _id, type }: Question): string {
  const isFollowUp = /suplimentară/i.test(type?.name ?? '');
  return (!isFollowUp && type?.duplicateQuestionId) || _id;
}

export const mediaUrl = (folder: string, fileId: string, size?: MediaSize): string =>
  absoluteUrl(['media/questions', size, folder, fileId].filter(Boolean).join('/'));
