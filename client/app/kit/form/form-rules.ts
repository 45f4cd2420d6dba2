import { AbstractControl, FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { TranslateService } from '@app/i18n/translate.service';
import { isEmailAddress, MIN_PASSWORD_LENGTH } from '@model/rules/credentials';
import { isIban } from '@model/rules/iban';
import { isMoneyAmount } from '@model/rules/prices';
import { isForeignPhone, isPhone } from '@model/rules/normalize-phone';

/** What fields say when a rule is broken, by its error key. A field's own `errors` can say it better. */
export const usualErrors = (translate: TranslateService): Record<string, string> => ({
  required: translate.instant('Câmp obligatoriu'),
  maxlength: translate.instant('Textul este prea lung.'),
  phone: translate.instant('Numărul de telefon nu este valid'),
  email: translate.instant('Adresa de e-mail nu este validă'),
  passwordLength: translate.instant('Lungimea parolei trebuie să fie de minim 6 caractere'),
  number: translate.instant('Trebuie să fie un număr'),
  money: translate.instant('Cel mult două zecimale'),
  urlInside: translate.instant('Nu puteți include linkuri în cadrul explicației.'),
  emailInside: translate.instant('Nu puteți include adrese de email în cadrul explicației.'),
  foreignPhone: translate.instant('Putem folosi doar numere din România, ca 0712 345 678.'),
  phoneInside: translate.instant('Nu puteți include numere de telefon în cadrul explicației.'),
});

// Like the framework's own rules, these judge only a filled field: an empty one is for `Validators.required`.

/** An e-mail address; error key `email`. */
export const emailAddress: ValidatorFn = ({ value }) =>
  !value || isEmailAddress(value) ? null : { email: true };

/** A Romanian number, which alone can be reached from here; error keys `phone` and `foreignPhone`. */
export const phoneNumber: ValidatorFn = ({ value }) => {
  if (!value || isPhone(value)) return null;
  return isForeignPhone(value) ? { foreignPhone: true } : { phone: true };
};

/** A new password that is long enough; error key `passwordLength`. */
export const passwordLength: ValidatorFn = ({ value }) =>
  !value || value.length >= MIN_PASSWORD_LENGTH ? null : { passwordLength: true };

/** A whole number without leading zeros; error key `wholeNumber`. */
export const wholeNumber =
  (max: number): ValidatorFn =>
  ({ value }) =>
    !value || (/^(0|[1-9]\d*)$/.test(value) && Number(value) <= max) ? null : { wholeNumber: true };

/** Lei and bani; error key `money`. */
export const money: ValidatorFn = ({ value }) =>
  value === null || Number.isNaN(value) || isMoneyAmount(value) ? null : { money: true };

/** An account number, however it is grouped; error key `iban`. */
export const iban: ValidatorFn = ({ value }) => (!value || isIban(value) ? null : { iban: true });

/** The same value as the other field, also after the other one changes; error key `equalTo`. */
export function equalTo(other: AbstractControl): ValidatorFn {
  let isWatching = false;
  return (control) => {
    if (!isWatching) {
      isWatching = true;
      other.valueChanges.subscribe(() => control.updateValueAndValidity());
    }
    return !control.value || control.value === other.value ? null : { equalTo: true };
  };
}

const notBlank: ValidatorFn = ({ value }) => (value && !value.trim() ? { required: true } : null);

/** The control of a text field. Blanks alone don't fill a required one. */
export function textControl(rules: ValidatorFn | ValidatorFn[] = [], value = '') {
  const validators = [rules].flat();
  if (validators.includes(Validators.required)) validators.push(notBlank);
  return new FormControl(value, { nonNullable: true, validators });
}

/** The two fields in which a user chooses a new password. */
export function newPasswordFields() {
  const newPassword = textControl([Validators.required, passwordLength]);
  return { newPassword, repeatPassword: textControl([Validators.required, equalTo(newPassword)]) };
}

/** What is missing counts as wrong from now on. The form itself is no more changed than before. */
function markAsWrong(control: AbstractControl): void {
  if (control.errors) {
    control.markAsTouched();
    control.markAsDirty({ onlySelf: true });
  }
  Object.values((control as Partial<FormGroup>).controls ?? {}).forEach(markAsWrong);
}

/** A wrong control, or else what is said of something that has none, like a missing file. */
const WRONG =
  ':is(input, select, textarea).ng-invalid, ng-select.ng-invalid input, .field-error:not(form-field *)';

/** After a refused submit: shows what is wrong, and takes the user to the first of it. */
export function showErrors(form: AbstractControl, element: HTMLElement): void {
  markAsWrong(form);
  const wrong = element.querySelector<HTMLElement>(WRONG);
  // An error without a field of its own appears only with the next render.
  if (!wrong) setTimeout(() => element.querySelector(WRONG) && showErrors(form, element));
  if (wrong?.matches('.field-error')) {
    wrong.tabIndex = -1;
    wrong.scrollIntoView?.({ block: 'center' });
  }
  // A field that has the focus already would say nothing.
  if (wrong === document.activeElement) wrong?.blur();
  wrong?.focus();
}
