/*
 * Builds the form controls for a question's title and description, which refuse links, e-mail
 * addresses and phone numbers. Each check is a pattern turned into a validator that reports its
 * own error key, and `questionErrors` supplies translated messages under such keys.
 */
import { AbstractControl, ValidationErrors, ValidatorFn, Validators } from '@angular/forms';
import type { TranslateService } from '@app/i18n/translate.service';
import { textControl } from '@app/kit/form/form-rules';
import { COMPLEX_CHAR_COUNT_LIMIT, SIMPLE_CHAR_COUNT_LIMIT, TITLE_MAX_CHARS } from '@model/tables/limits';

const { maxLength, required } = Validators;

/**
 * An empty control counts as empty text. Don't give a pattern the `g` flag: `test` would then
 * remember its position between calls and skip matches.
 */
const contains =
  (pattern: RegExp, error: string) =>
  ({ value }: AbstractControl): ValidationErrors | null =>
    pattern.test(value ?? '') ? { [error]: true } : null;

const urlInsideValidator = contains(
  /(?:https?:\/\/(?!www)|www\.)[a-zA-Z\d](?:[a-zA-Z\d-]*[a-zA-Z\d])?\.\S{2}/,
  'urlInside',
);
export const emailInsideValidator = contains(
  /(?:[^<>()[\]\\.,;:\s@"]|".+")@(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-zA-Z\d-]+\.)+[a-zA-Z]{2})/,
  'emailInside',
);
/**
 * Ten digits from a 0 onwards, with optional separators after the fourth, seventh and tenth. In
 * `+40721234567` the match starts at the 0 of the country code: `0721`, `234`, `567`.
 */
export const phoneInsideValidator = contains(/0(?:7[0-8]|[23]\d)\d[\s.-]?(?:\d{3}[\s.-]?){2}/, 'phoneInside');

/** Refuses contact details, because patients and doctors may only communicate through the platform. */
export const noContactDetails = [urlInsideValidator, emailInsideValidator, phoneInsideValidator];

export const titleControl = (title = '') =>
  textControl([required, maxLength(TITLE_MAX_CHARS), ...noContactDetails], title);

/**
 * Passing `rules` replaces `required`, so an empty list makes the description optional. The
 * contact checks stay in either case.
 */
export const descriptionControl = (description = '', rules: ValidatorFn[] = [required]) =>
  textControl([...rules, ...noContactDetails], description);

export const descriptionLimit = (extendedChars: boolean | undefined): number =>
  extendedChars ? COMPLEX_CHAR_COUNT_LIMIT : SIMPLE_CHAR_COUNT_LIMIT;

export function questionErrors(translate: TranslateService) {
  const urlInside = translate.instant(
    'Nu puteți include linkuri în cadrul explicației. Dacă doriți să încărcați imagini cu problema medicală, vă rugăm să folosiți opțiunea "Adaugă imagini", iar dacă doriți ca medicul să interpreteze una sau mai multe analize medicale, folosiți opțiunea "Adaugă analize".',
  );
  const maxlength = translate.instant('Câmpul poate avea maxim 40 de caractere');
  return { title: { urlInside, maxlength }, description: { urlInside } };
}
