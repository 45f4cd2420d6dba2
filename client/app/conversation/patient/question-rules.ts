/*
 * Builds the title and description controls of a question form and picks how long the description
 * may be. Both controls refuse links, email addresses and phone numbers through one shared list of
 * validators.
 */
import { ValidatorFn, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import {
  emailInsideValidator,
  phoneInsideValidator,
  TITLE_MAX_CHARS,
  urlInsideValidator,
} from '@app/services/helpers.service';
import type { Question } from '@model/records/question';
import { COMPLEX_CHAR_COUNT_LIMIT, SIMPLE_CHAR_COUNT_LIMIT } from '@model/tables/limits';

const noContactDetails = [urlInsideValidator, emailInsideValidator, phoneInsideValidator];

export const titleControl = (title = '') =>
  textControl([Validators.required, Validators.maxLength(TITLE_MAX_CHARS), ...noContactDetails], title);

/**
 * `rules` replaces the default instead of adding to it, so a caller that passes a length rule must
 * repeat `Validators.required`.
 */
export const descriptionControl = (description = '', rules: ValidatorFn[] = [Validators.required]) =>
  textControl([...rules, ...noContactDetails], description);

/** Characters that the patient may write. */
export const descriptionLimit = ({ type }: Pick<Question, 'type'>): number =>
  type?.extendedChars ? COMPLEX_CHAR_COUNT_LIMIT : SIMPLE_CHAR_COUNT_LIMIT;
