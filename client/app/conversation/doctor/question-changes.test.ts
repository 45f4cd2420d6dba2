import { askedText, changesSince } from './question-changes';

const asked = { _id: 'q', title: 'Tuse', description: 'Tușesc de o lună, seara.', files: [{ uuid: 'a' }] };

it.each([
  [{ title: 'Tuse seacă' }, { title: 'Tuse seacă' }],
  [{ description: 'Tușesc de o săptămână, seara.' }, { text: ['Tușesc de o ', 'săptămână,', ' seara.'] }],
  [{ description: 'Tușesc de o lună, seara. Fumez.' }, { text: ['Tușesc de o lună, ', 'seara. Fumez.', ''] }],
  [{ files: [{ uuid: 'a' }, { uuid: 'b' }] }, { newFiles: [2] }],
  [{ files: [{ uuid: 'b' }] }, { newFiles: [1], hasLostFiles: true }],
])('with %j since, a doctor is shown %j', (change, expected) => {
  const unchanged = { title: undefined, text: undefined, newFiles: [], hasLostFiles: false };
  expect(changesSince(askedText(asked), { ...asked, ...change })).toEqual({ ...unchanged, ...expected });
});
