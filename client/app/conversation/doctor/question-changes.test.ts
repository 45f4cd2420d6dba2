/*
 * Checks which parts of an edited question are marked as new, by comparing one fixed question with
 * altered copies of it.
 */
import { questionChanges } from './question-changes';

const read = { _id: 'q', title: 'Tuse', description: 'Tușesc de o lună, seara.', files: [{ uuid: 'a' }] };

// In the added sentence, "seara." is marked as well although it is unchanged, because a mark grows
// to whole words.
it.each([
  ['a changed title', { title: 'Tuse seacă' }, { title: 'Tuse seacă' }],
  [
    'only the changed word',
    { description: 'Tușesc de o săptămână, seara.' },
    { text: ['Tușesc de o ', 'săptămână,', ' seara.'] },
  ],
  [
    'an added sentence',
    { description: 'Tușesc de o lună, seara. Fumez.' },
    { text: ['Tușesc de o lună, ', 'seara. Fumez.', ''] },
  ],
  ['an added file', { files: [{ uuid: 'a' }, { uuid: 'b' }] }, { newFiles: [2] }],
])('after a patient has edited a question, the doctor sees %s marked as new', (_part, change, expected) => {
  const unchanged = { title: undefined, text: undefined, newFiles: [] };
  expect(questionChanges(read, { ...read, ...change })).toEqual({ ...unchanged, ...expected });
});

it('a doctor sees nothing marked as new if the patient has not edited the question', () => {
  // `acceptedBy` differs here but isn't compared, so the result is undefined.
  expect(questionChanges(read, { ...read, acceptedBy: 'd' })).toBeUndefined();
});
