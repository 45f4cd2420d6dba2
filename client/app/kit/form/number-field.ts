import { Directive, ElementRef, inject, input } from '@angular/core';
import {
  AbstractControl,
  ControlValueAccessor,
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  ValidationErrors,
  Validator,
} from '@angular/forms';

/** "2,5", "2.5 kg", "44 de ani" */
const NUMBER = /^(-?\d+(?:[.,]\d+)?)\s*(?:de\s+)?(\p{L}*)\.?$/u;
/** "1.200 lei" are a thousand and two hundred, but an animal may weigh "3,250 kg". */
const THOUSANDS_OF_LEI = /^([1-9]\d{0,2})[.,](\d{3})$/;

/**
 * A text field for a number, as people write it: browsers drop from their own number fields what they can't read. Give
 * it an `inputmode`, and the words that may follow the number: `kvNumber="kg"`. With any other unit it would be another
 * number. What is none breaks the rule `number`.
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
  private tell: (value: number | null) => void = () => undefined;
  protected leave: () => void = () => undefined;

  protected read(): void {
    const text = this.field.value.trim();
    const units = this.units().split(' ');
    const [, written = '', unit = ''] = NUMBER.exec(text) ?? [];
    const number = units.includes('lei') ? written.replace(THOUSANDS_OF_LEI, '$1$2') : written;
    const isKnown = number && (!unit || units.includes(unit.toLowerCase()));
    this.tell(text ? (isKnown ? Number(number.replace(',', '.')) : NaN) : null);
  }

  writeValue(value: number | null): void {
    this.field.value = value === null || Number.isNaN(value) ? '' : String(value);
  }
  validate({ value }: AbstractControl): ValidationErrors | null {
    return Number.isNaN(value) ? { number: true } : null;
  }
  registerOnChange(tell: (value: number | null) => void): void {
    this.tell = tell;
  }
  registerOnTouched(leave: () => void): void {
    this.leave = leave;
  }
  setDisabledState(isDisabled: boolean): void {
    this.field.disabled = isDisabled;
  }
}
