import { Directive, ElementRef, inject, input } from '@angular/core';
import {
  AbstractControl,
  ControlValueAccessor,
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  ValidationErrors,
  Validator,
} from '@angular/forms';

/** Matches "2,5", "2.5 kg" and "44 de ani". */
const NUMBER = /^(-?\d+(?:[.,]\d+)?)\s*(?:de\s+)?(\p{L}*)\.?$/u;
/** Only for lei: "1.200 lei" means 1200, but "3,250 kg" means 3.25. */
const THOUSANDS_OF_LEI = /^([1-9]\d{0,2})[.,](\d{3})$/;

/**
 * A number field that accepts decimal commas and units. Browsers' own number fields may reject both. `kvNumber="kg"` names
 * the allowed units. Other text has the error `number`. Set an `inputmode` for the phone's keyboard.
 */
@Directive({
  selector: 'input[kvNumber]',
  host: { type: 'text', autocomplete: 'off', '(input)': 'read()', '(blur)': 'leave()' },
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: NumberFieldDirective, multi: true },
    { provide: NG_VALIDATORS, useExisting: NumberFieldDirective, multi: true },
  ],
})
export class NumberFieldDirective implements ControlValueAccessor, Validator {
  readonly units = input('', { alias: 'kvNumber' });

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private onChange: (value: number | null) => void = () => undefined;
  protected leave: () => void = () => undefined;

  protected read(): void {
    const text = this.field.value.trim();
    const units = this.units().split(' ');
    const [, written = '', unit = ''] = NUMBER.exec(text) ?? [];
    const number = units.includes('lei') ? written.replace(THOUSANDS_OF_LEI, '$1$2') : written;
    const isKnown = number && (!unit || units.includes(unit.toLowerCase()));
    this.onChange(text ? (isKnown ? Number(number.replace(',', '.')) : NaN) : null);
  }

  writeValue(value: number | null): void {
    this.field.value = value === null || Number.isNaN(value) ? '' : String(value);
  }
  validate({ value }: AbstractControl): ValidationErrors | null {
    return Number.isNaN(value) ? { number: true } : null;
  }
  registerOnChange(onChange: (value: number | null) => void): void {
    this.onChange = onChange;
  }
  registerOnTouched(leave: () => void): void {
    this.leave = leave;
  }
  setDisabledState(isDisabled: boolean): void {
    this.field.disabled = isDisabled;
  }
}
