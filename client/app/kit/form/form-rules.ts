import { AbstractControl, FormControl, FormGroup, ValidatorFn, Validators } from '@angular/forms';
import { TranslateService } from '@app/i18n/translate.service';
import { isEmailAddress, MIN_PASSWORD_LENGTH } from '@model/rules/credentials';
import { isIban } from '@model/rules/iban';
import { isMoneyAmount } from '@model/rules/prices';
import { isForeignPhone, isPhone } from '@model/rules/normalize-phone';

/** Returns the default messages by error key. A `form-field` can replace them with its `errors`. */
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

// The validators below accept an empty field.

export const emailAddress: ValidatorFn = ({ value }) =>
  !value || isEmailAddress(value) ? null : { email: true };

/** Accepts only Romanian numbers, because the platform can't reach others. */
export const phoneNumber: ValidatorFn = ({ value }) => {
  if (!value || isPhone(value)) return null;
  return isForeignPhone(value) ? { foreignPhone: true } : { phone: true };
};

export const passwordLength: ValidatorFn = ({ value }) =>
  !value || value.length >= MIN_PASSWORD_LENGTH ? null : { passwordLength: true };

/** Accepts whole numbers up to `max`, without leading zeros. */
export const wholeNumber =
  (max: number): ValidatorFn =>
  ({ value }) =>
    !value || (/^(0|[1-9]\d*)$/.test(value) && Number(value) <= max) ? null : { wholeNumber: true };

/** Accepts amounts in lei with up to two decimals. */
export const money: ValidatorFn = ({ value }) =>
  value === null || Number.isNaN(value) || isMoneyAmount(value) ? null : { money: true };

export const iban: ValidatorFn = ({ value }) => (!value || isIban(value) ? null : { iban: true });

/** Requires the same value as in the other field, and checks again when the other field changes. */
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

/** Creates the control of a text field. If the text is required, spaces alone are rejected. */
export function textControl(rules: ValidatorFn | ValidatorFn[] = [], value = '') {
  const validators = [rules].flat();
  if (validators.includes(Validators.required)) validators.push(notBlank);
  return new FormControl(value, { nonNullable: true, validators });
}

export function newPasswordFields() {
  const newPassword = textControl([Validators.required, passwordLength]);
  return { newPassword, repeatPassword: textControl([Validators.required, equalTo(newPassword)]) };
}

function markAsWrong(control: AbstractControl): void {
  if (control.errors) {
    control.markAsTouched();
    control.markAsDirty({ onlySelf: true });
  }
  Object.values((control as Partial<FormGroup>).controls ?? {}).forEach(markAsWrong);
}

const WRONG =
  ':is(input, select, textarea).ng-invalid, ng-select.ng-invalid input, .field-error:not(form-field *)';

/** Shows all errors of a form, and focuses the first. */
export function showErrors(form: AbstractControl, element: HTMLElement): void {
  markAsWrong(form);
  const wrong = element.querySelector<HTMLElement>(WRONG);
  if (!wrong) setTimeout(() => element.querySelector(WRONG) && showErrors(form, element));
  if (wrong?.matches('.field-error')) {
    wrong.tabIndex = -1;
    wrong.scrollIntoView?.({ block: 'center' });
  }
  // Focus the field again if needed, so that screen readers announce its error.
  if (wrong === document.activeElement) wrong?.blur();
  wrong?.focus();
}
