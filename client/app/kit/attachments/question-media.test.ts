/*
 * Checks which question's folder is used for attachments and how a media URL is put together. The
 * folder cases combine the type name with `duplicateQuestionId`, since the original question's
 * folder applies only to copies that are not follow-ups.
 */
import type { Question } from '@model/records/question';
import { folderOf, mediaUrl } from './question-media';

describe('attachments', () => {
  // Each row has the rule, the type name, the id of the original question and the expected folder.
  it.each([
    [
      "on the server, a question's files are in a folder named after the question's id",
      'Simplă',
      undefined,
      'own',
    ],
    ["a second opinion's files are in the original question's folder", 'Simplă', 'copied', 'copied'],
    [
      "a follow-up's files are in the follow-up's folder, not in the original question's folder",
      'Suplimentară',
      'copied',
      'own',
    ],
    [
      "the folder with a follow-up's files is found even if the question type is in capital letters",
      'Întrebare SUPLIMENTARĂ',
      'copied',
      'own',
    ],
    [
      "on the server, a follow-up's files are in a folder named after the follow-up's id",
      'Suplimentară',
      undefined,
      'own',
    ],
    [
      "a second opinion's files are found in the original question's folder even if the question type is missing",
      undefined,
      'copied',
      'copied',
    ],
  ])('%s', (_rule, name, duplicateQuestionId, folder) => {
    const question: Question = { _id: 'own', type: { name, duplicateQuestionId } };
    expect(folderOf(question)).toBe(folder);
  });

  it('the URL of a picture contains the requested size', () => {
    // The pattern covers the whole URL, so it also proves that an omitted size leaves no empty
    // segment or double slash.
    expect(mediaUrl('id', 'a.pdf')).toMatch(/^https?:\/\/[^/]+\/media\/questions\/id\/a\.pdf$/);
    expect(mediaUrl('id', 'a.jpg', '150x150')).toMatch(/\/media\/questions\/150x150\/id\/a\.jpg$/);
  });
});
