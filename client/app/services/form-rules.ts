import { AbstractControl, FormControl, ValidatorFn, Validators } from '@angular/forms';
import { isEmailAddress, SHORTEST_PASSWORD } from '@model/rules/credentials';

// Like the framework's own rules, these judge only a filled field: an empty one is for `Validators.required`.

/** An e-mail address; error key `email`. */
export const emailAddress: ValidatorFn = ({ value }) =>
  !value || isEmailAddress(value) ? null : { email: true };

/** Error key `minlength`. */
export const passwordLength = Validators.minLength(SHORTEST_PASSWORD);

/** A whole number without leading zeros; error key `wholeNumber`. */
export const wholeNumber =
  (max: number): ValidatorFn =>
  ({ value }) =>
    !value || (/^(0|[1-9]\d*)$/.test(value) && Number(value) <= max) ? null : { wholeNumber: true };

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

/** The two fields in which a user chooses a new password. */
export function newPasswordFields() {
  const newPassword = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, passwordLength],
  });
  const repeatPassword = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, equalTo(newPassword)],
  });
  return { newPassword, repeatPassword };
}

/** After a refused submit: shows what is wrong, and takes the user to the first of it. */
export function showErrors(form: AbstractControl, element: HTMLElement): void {
  form.markAllAsTouched();
  element
    .querySelector<HTMLElement>(
      '[formControlName].ng-invalid:is(input, select, textarea), [formControlName].ng-invalid input',
    )
    ?.focus();
}
