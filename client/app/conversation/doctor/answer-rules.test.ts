/*
 * Checks the rules for a doctor's answer together with the helpers that prefill it and find unsent
 * text. Each table row holds the end of the test's title, an input and the expected result.
 */
import type { Drafts } from '@app/services/drafts';
import { runtimeConfiguration } from '@model/deployment';
import { medicalLetter } from '@model/rules/medical-letter';
import { initialAnswer, unsentText } from './answer-draft';
import { answerControl } from './answer-rules';

/**
 * Taken from the same setting as in the validator, so the links below match whatever host is
 * configured.
 */
const { host } = new URL(runtimeConfiguration.ROOT_URL);

// The last column is the control's complete error object, so a row also fails if a second rule
// objects to the text. `null` means that the text is accepted, as for a bare "/dr/" followed by a
// space.
test.each([
  [
    "refuses a link to a medical practice's page on this platform",
    `Vezi http://${host}/dr/ana.pop`,
    { containsvirtualpracticelink: true },
  ],
  [
    'refuses a link to a medical practice\'s page on this platform even without "http://"',
    `Vezi ${host}/dr/ana`,
    { containsvirtualpracticelink: true },
  ],
  [
    'accepts text with a phone number and a link to another website',
    `Vezi ${host}/dr/ și example.org/dr/ana, sau sună la 0722 123 456`,
    null,
  ],
  ['refuses text with an e-mail address', 'Scrie-mi la ana@example.org', { emailInside: true }],
  ['refuses an empty text', '', { required: true }],
  ['refuses a medical letter without any text below the headings', medicalLetter, { blankLetter: true }],
  [
    'accepts a medical letter with text below one of the headings',
    medicalLetter.replace('Diagnostic:', 'Diagnostic: migrenă'),
    null,
  ],
])("the form for a doctor's answer %s", (_title, text, errors) => {
  expect(answerControl(text).errors).toEqual(errors);
});

// A missing draft and a stored empty draft differ: the first gets the headings, the second only if
// a letter is required.
test.each([
  ['is prefilled with medical-letter headings if no draft exists', undefined, false, medicalLetter],
  ['is prefilled with medical-letter headings if a letter is required', { answer: '' }, true, medicalLetter],
  ['does not restore prefilled headings that the doctor has deleted', { answer: '' }, false, ''],
  ['is empty if the stored draft is damaged', { answer: 7 as never }, false, ''],
])('the form for a new answer %s', (_what, draft, isLetter, text) => {
  expect(initialAnswer(draft, isLetter)).toBe(text);
  // Pins the template's length, so that a changed template does not go unnoticed.
  expect(medicalLetter).toHaveLength(104);
});

test.each([
  ['whose draft equals the sent answer is not warned about unsent text', 'Repaus.', ''],
  ['whose draft contains only template headings is not warned about unsent text', medicalLetter, ''],
  [
    'whose draft differs from the sent answer is warned about unsent text',
    'Și multe lichide.',
    'Și multe lichide.',
  ],
])('a doctor %s', (_title, answer, unsent) => {
  // `unsentText` calls nothing but `read`, so this stub is enough and the key has no effect.
  const drafts = { read: () => ({ answer }) } as unknown as Drafts;
  expect(unsentText(drafts, 'Q', 'Repaus.')).toBe(unsent);
});
