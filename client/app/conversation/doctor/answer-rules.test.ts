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
])('the check of the answer %j before it is sent finds these errors: %j', (text, errors) => {
  expect(answerControl(text).errors).toEqual(errors);
});

test.each([
  ['the template for medical letters if there is no draft', undefined, false, medicalLetter],
  [
    'the template for medical letters if the draft is empty and the answer must be a letter',
    { answer: '' },
    true,
    medicalLetter,
  ],
  ['an empty text if the draft is empty', { answer: '' }, false, ''],
  ['an empty text if the draft is damaged', { answer: 7 as never }, false, ''],
])('the form for a new answer contains %s', (_what, draft, isLetter, text) => {
  expect(initialAnswer(draft, isLetter)).toBe(text);
  expect(medicalLetter).toHaveLength(104);
});

test.each([
  ['Repaus.', ''],
  [medicalLetter, ''],
  ['Și multe lichide.', 'Și multe lichide.'],
])(
  'after sending an answer, the doctor gets back only draft text that was not sent: %s',
  (answer, unsent) => {
    const drafts = { read: () => ({ answer }) } as unknown as Drafts;
    expect(unsentText(drafts, 'Q', 'Repaus.')).toBe(unsent);
  },
);
