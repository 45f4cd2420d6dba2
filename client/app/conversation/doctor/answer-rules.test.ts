import type { Drafts } from '@app/services/drafts';
import { runtimeConfiguration } from '@model/deployment';
import { medicalLetter } from '@model/rules/medical-letter';
import { initialAnswer, unsentText } from './answer-draft';
import { answerControl } from './answer-rules';

const { host } = new URL(runtimeConfiguration.ROOT_URL);

test.each([
  [`Vezi http://${host}/dr/ana.pop`, { containsvirtualpracticelink: true }],
  [`Vezi ${host}/dr/ana`, { containsvirtualpracticelink: true }],
  [`Vezi ${host}/dr/ și example.org/dr/ana, sau sună la 0722 123 456`, null],
  ['Scrie-mi la ana@example.org', { emailInside: true }],
  ['', { required: true }],
  [medicalLetter, { blankLetter: true }],
  [medicalLetter.replace('Diagnostic:', 'Diagnostic: migrenă'), null],
])('answers are checked for practice links, e-mail addresses and missing text: %s', (text, errors) => {
  expect(answerControl(text).errors).toEqual(errors);
});

test.each([
  [undefined, false, medicalLetter],
  [{ answer: '' }, true, medicalLetter],
  [{ answer: '' }, false, ''],
  [{ answer: 7 as never }, false, ''],
])(
  'the letter template is used without a draft and for empty medical letters: %j',
  (draft, isLetter, text) => {
    expect(initialAnswer(draft, isLetter)).toBe(text);
    expect(medicalLetter).toHaveLength(104);
  },
);

test.each([
  ['Repaus.', ''],
  [medicalLetter, ''],
  ['Și multe lichide.', 'Și multe lichide.'],
])('a draft counts as unsent unless it is blank or part of the sent answer: %s', (answer, unsent) => {
  const drafts = { read: () => ({ answer }) } as unknown as Drafts;
  expect(unsentText(drafts, 'Q', 'Repaus.')).toBe(unsent);
});
