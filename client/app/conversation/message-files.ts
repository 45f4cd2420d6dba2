/*
 * Handles the files attached to a message about one question: it uploads them to the question's
 * folder, describes them for a draft and brings them back from one. Both directions share the
 * LOADING marker, which drafted writes for a file that isn't stored yet and restore reads as a
 * sign that the file never arrived.
 */
import { computed } from '@angular/core';
import { Questions } from '@app/data/collections';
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
    /** Restores a draft's files, except those that the question or its answers already contain. */
    restore(pictures: readonly QuestionFile[] | undefined): void {
      const question = Questions.get(questionId);
      const sent = [question, ...(question?.answers ?? [])].flatMap((message) => message?.files ?? []);
      // Anything but an array counts as a draft without files.
      const stored = Array.isArray(pictures) ? (pictures as QuestionFile[]) : [];
      const kept = stored.filter(({ uuid }) => !sent.some((file) => file.uuid === uuid));
      const arrived = kept.filter(({ uuid }) => uuid !== LOADING);
      uploads.restore(arrived);
      // Example: of three drafted files, one was already sent and one is still marked as loading.
      // Then kept has 2 files and arrived has 1, so one file returns and the notice appears.
      if (arrived.length < kept.length) notifyMissingFiles();
    },
  };
}
