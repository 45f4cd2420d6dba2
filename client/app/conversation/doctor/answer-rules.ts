/*
 * Builds the form control for a doctor's answer from its validators, and holds the message for
 * each error that they can report.
 */
import { ValidatorFn, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import { emailInsideValidator } from '@app/services/question-rules';
import { runtimeConfiguration } from '@model/deployment';
import { isBlankLetter } from '@model/rules/medical-letter';
import { ANSWER_MAX_CHARS } from '@model/tables/question-kinds';

export const practiceLinkInside: ValidatorFn = ({ value }) => {
  const practices = `${new URL(runtimeConfiguration.ROOT_URL).host}/dr/`;
  // The piece before the first match is dropped, so each remaining piece is what follows a "/dr/"
  // on this host. "Vezi host/dr/ana" leaves "ana", which is refused because it starts with a
  // lowercase letter.
  const names = String(value ?? '')
    .split(practices)
    .slice(1);
  return names.some((name) => /^[a-z.]/.test(name)) ? { containsvirtualpracticelink: true } : null;
};

/**
 * Leaves empty text to `required`, so that only one error is reported.
 */
const blankLetter: ValidatorFn = ({ value }) =>
  value && isBlankLetter(value) ? { blankLetter: true } : null;

export const answerControl = (text = '') =>
  textControl(
    [
      Validators.required,
      blankLetter,
      Validators.maxLength(ANSWER_MAX_CHARS),
      practiceLinkInside,
      emailInsideValidator,
    ],
    text,
  );

/**
 * The keys must equal those in the validators' error objects; `maxlength` is Angular's own
 * spelling.
 */
export const answerErrors = {
  required: 'Câmpul este obligatoriu',
  blankLetter: 'Scrie ceva sub cel puțin un titlu.',
  maxlength: `Răspunsul poate avea cel mult ${ANSWER_MAX_CHARS.toLocaleString('ro-RO')} de caractere.`,
  containsvirtualpracticelink:
    'Nu se poate include link către un cabinet virtual. Aceste link-uri trebuie comunicate pe alte canale către pacienții dumneavoastră.',
  emailInside: 'Nu puteți include adrese de email în cadrul răspunsului.',
};
