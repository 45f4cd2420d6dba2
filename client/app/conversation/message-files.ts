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

/** Stands in a draft for a file that had yet to arrive: it goes with the page. */
const LOADING = 'loading';

/** The pictures and documents of a message that the calling component's user is writing. */
export function messageFiles(questionId: string, place: Omit<UploadPlace, 'folder'>) {
  const uploads = fileUploads({ folder: () => `questions/${questionId}`, ...place });
  const tellMissingFiles = missingFilesNotice();
  return {
    uploads,
    choose: (file: File) => void uploads.add(file, accepted),
    /** As drafts keep them. */
    drafted: computed((): QuestionFile[] =>
      uploads.items().map(({ uuid, type, state }) => ({ uuid: state === 'stored' ? uuid : LOADING, type })),
    ),
    /** Puts back what a draft has kept. */
    restore(pictures: readonly QuestionFile[] | undefined): void {
      const kept = Array.isArray(pictures) ? (pictures as QuestionFile[]) : [];
      const arrived = kept.filter(({ uuid }) => uuid !== LOADING);
      uploads.restore(arrived);
      if (arrived.length < kept.length) tellMissingFiles();
    },
  };
}
