/*
 * Lists the files that belong to a question and moves them from the patient's temporary folder to
 * the question's own.
 */
import type { Question } from '../../model/records/question';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';

export const attachmentsOf = ({
  files = [],
  video,
  medicalTests = [],
  medicalImagistics = [],
  answers = [],
}: Partial<Question>): string[] =>
  [
    ...files,
    ...(video ? [video] : []),
    ...medicalTests.flatMap((test) => test.files ?? []),
    ...medicalImagistics.flatMap((imaging) => [...(imaging.files ?? []), ...(imaging.archive ?? [])]),
    ...answers.flatMap((answer) => answer.files ?? []),
  ].map((file) => ('fileId' in file ? file.fileId : file.uuid));

/** Moves the patient's uploaded files to the question's folder. If a file is missing, throws and moves nothing. */
export function moveToQuestionFolder(
  { files }: Backend,
  userId: string,
  questionId: string,
  attached: Partial<Question>,
): void {
  // A file mentioned twice is moved once. An upload may be stored with the suffix `-archive`, and
  // both kinds end up under the plain name.
  const kept = [...new Set(attachmentsOf(attached))].map((name) => {
    const key = `temp/${userId}/${name}`;
    return { name, key: [key, `${key}-archive`].find((possible) => files.get(possible)) };
  });
  // Every file is looked up before the first move, so a missing one can't leave the folder half
  // filled.
  if (!kept.every(({ key }) => key)) throw refused();
  kept.forEach(({ name, key }) => files.move(key!, `questions/${questionId}/${name}`));
}
