import type { Question } from '@model/records/question';
import { folderOf, mediaUrl } from './question-media';

describe('question media', () => {
  it.each([
    ['Simplă', undefined, 'own'],
    ['Simplă', 'copied', 'copied'],
    ['Suplimentară', 'copied', 'own'],
    ['Întrebare SUPLIMENTARĂ', 'copied', 'own'],
    ['Suplimentară', undefined, 'own'],
    [undefined, 'copied', 'copied'],
  ])(
    'a question "own" with the type $0 and the original question $1 has its files in the folder $2',
    (name, duplicateQuestionId, folder) => {
      const question: Question = { _id: 'own', type: { name, duplicateQuestionId } };
      expect(folderOf(question)).toBe(folder);
    },
  );

  it('the URL of a picture contains the requested size', () => {
    expect(mediaUrl('id', 'a.pdf')).toMatch(/^https?:\/\/[^/]+\/media\/questions\/id\/a\.pdf$/);
    expect(mediaUrl('id', 'a.jpg', '150x150')).toMatch(/\/media\/questions\/150x150\/id\/a\.jpg$/);
  });
});
