import { hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import { FileUploads, fileUploads, UploadPlace } from '@app/services/uploads/file-uploads';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

const accepted = {
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
  supported: 'tipurile PNG, JPEG, sau PDF',
  largest: MAX_ATTACHMENT_SIZE_MB * MEGABYTE,
  kind: 'file',
};

/** The pictures and documents of a message that the calling component's user is writing. */
export function messageFiles(
  questionId: string,
  nameOf?: UploadPlace['nameOf'],
): { uploads: FileUploads; choose(file: File): void } {
  const uploads = fileUploads({ folder: () => `questions/${questionId}`, nameOf });
  return { uploads, choose: (file) => void uploads.add(file, accepted) };
}
