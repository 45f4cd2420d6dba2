import { questionChanges } from './question-changes';

const read = { _id: 'q', title: 'Tuse', description: 'Tușesc de o lună, seara.', files: [{ uuid: 'a' }] };

it.each([
  [{ title: 'Tuse seacă' }, { title: 'Tuse seacă' }],
  [{ description: 'Tușesc de o săptămână, seara.' }, { text: ['Tușesc de o ', 'săptămână,', ' seara.'] }],
  [{ description: 'Tușesc de o lună, seara. Fumez.' }, { text: ['Tușesc de o lună, ', 'seara. Fumez.', ''] }],
  [{ files: [{ uuid: 'a' }, { uuid: 'b' }] }, { newFiles: [2] }],
])(
  'after the patient has changed a question to %j, the doctor sees these parts marked as new: %j',
  (change, expected) => {
    const unchanged = { title: undefined, text: undefined, newFiles: [] };
    expect(questionChanges(read, { ...read, ...change })).toEqual({ ...unchanged, ...expected });
  },
);

it('a doctor sees nothing marked as new if the patient has not edited the question', () => {
  expect(questionChanges(read, { ...read, acceptedBy: 'd' })).toBeUndefined();
});
