import type { Question, QuestionFile } from '../../model/records/question';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';

type Attached = Pick<Question, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'>;

/** Where each attachment lies until its question is asked, by its name in the question's folder. */
function temporaryKeys(userId: string, attached: Attached): Map<string, string> {
  const { files = [], video, medicalTests = [], medicalImagistics = [] } = attached;
  const reports = [...medicalTests, ...medicalImagistics].flatMap(
    ({ files = [] }) => files as QuestionFile[],
  );
  const archives = medicalImagistics.flatMap(({ archive = [] }) => archive);
  const keyOf = (uuid: string) => `temp/${userId}/${uuid}`;
  return new Map([
    ...[...files, ...(video ? [video] : []), ...reports].map(({ uuid }) => [uuid, keyOf(uuid)] as const),
    ...archives.map(({ uuid }) => [uuid, `${keyOf(uuid)}-archive`] as const),
  ]);
}

/** Moves what the patient has uploaded to the question's folder: all of it, or nothing when something is missing. */
export function keepAttachments(
  { files }: Backend,
  userId: string,
  questionId: string,
  attached: Attached,
): void {
  const keys = temporaryKeys(userId, attached);
  if (![...keys.values()].every((key) => files.get(key))) throw refused();
  keys.forEach((key, uuid) => files.move(key, `questions/${questionId}/${uuid}`));
}
