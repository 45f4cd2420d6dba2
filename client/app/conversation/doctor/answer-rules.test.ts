import { runtimeConfiguration } from '@model/deployment';
import { medicalLetter } from '@model/rules/medical-letter';
import { restoredDraft, unsentPart } from './answer-draft';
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
])('an answer says something, and holds no way around the platform: %s', (text, errors) => {
  expect(answerControl(text).errors).toEqual(errors);
});

test('a letter starts from its headings, and so does an answer that was accepted elsewhere', () => {
  expect(restoredDraft(undefined, false).answer).toBe(medicalLetter);
  expect(restoredDraft({ answer: '', pictures: [] }, true).answer).toBe(medicalLetter);
  expect(restoredDraft({ answer: '', pictures: [] }, false).answer).toBe('');
  expect(restoredDraft({ answer: 7 as never, pictures: 'x' as never }, false)).toMatchObject({
    answer: '',
    pictures: [],
  });
  expect(medicalLetter).toHaveLength(104);
});

test.each([
  ['Repaus.', undefined],
  ['', undefined],
  [medicalLetter, undefined],
  ['Și multe lichide.', { answer: 'Și multe lichide.', pictures: [] }],
])('what was written here stays when another answer was sent: %s', (answer, unsent) => {
  expect(unsentPart({ answer, pictures: [] }, { doctorId: 'D', answer: 'Repaus.' })).toEqual(unsent);
});
