import { computed } from '@angular/core';
import { hasType } from '@app/services/uploads/file-checks';
import { fileUploads, UploadPlace } from '@app/services/uploads/file-uploads';
import { missingFilesNotice } from '@app/services/uploads/missing-files';
import type { QuestionFile } from '@model/records/question';

const accepted = {
  isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
  supported: 'tipurile PNG, JPEG, sau PDF',
  namesWholeType: true,
};

/** Drafts contain this value instead of a file's id until the file is uploaded. */
const LOADING = 'loading';

export function messageFiles(questionId: string, place: Omit<UploadPlace, 'folder'>) {
  const uploads = fileUploads({ folder: () => `questions/${questionId}`, ...place });
  const notifyMissingFiles = missingFilesNotice();
  return {
    uploads,
    choose: (file: File) => void uploads.add(file, accepted),
    drafted: computed((): QuestionFile[] =>
      uploads
        .items()
        .map(({ uuid, type, name, state }) => ({ uuid: state === 'stored' ? uuid : LOADING, type, name })),
    ),
    restore(pictures: readonly QuestionFile[] | undefined): void {
      const kept = Array.isArray(pictures) ? (pictures as QuestionFile[]) : [];
      const arrived = kept.filter(({ uuid }) => uuid !== LOADING);
      uploads.restore(arrived);
      if (arrived.length < kept.length) notifyMissingFiles();
    },
  };
}
