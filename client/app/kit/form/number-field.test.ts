/*
 * Types texts into number fields and checks which number, `NaN` or `null` reaches the form
 * control, and whether the control is then valid.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { NumberFieldDirective } from './number-field';

@Component({
  template: `
    <input kvNumber="kg" [formControl]="amount" />
    <input kvNumber="lei" [formControl]="amount" />
  `,
  imports: [NumberFieldDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TestHost {
  readonly amount = new FormControl<number | null>(null);
}

// "3,250" goes to the kg field and gives 3.25, while "1.200 lei" gives 1200, because only lei
// fields read three digits after the separator as thousands. "300 g" fails since `g` isn't among
// the field's units.
it.each([
  ['44', 44],
  ['2,5 kg', 2.5],
  ['44 de kg', 44],
  ['3,250', 3.25],
  ['1.200 lei', 1200],
  ['0.5 lei', 0.5],
  ['300 g', NaN],
  ['trei', NaN],
  [' ', null],
])('a number field reads "%s" as %s', (text, number) => {
  const fixture = TestBed.createComponent(TestHost);
  fixture.detectChanges();
  const field = (fixture.nativeElement as HTMLElement).querySelector<HTMLInputElement>(
    `input[kvNumber=${text.includes('lei') ? 'lei' : 'kg'}]`,
  )!;
  field.value = text;
  field.dispatchEvent(new Event('input'));
  const { value, valid } = fixture.componentInstance.amount;
  // `toBe` compares with `Object.is`, so an expected `NaN` matches.
  expect(value).toBe(number);
  expect(valid).toBe(!Number.isNaN(number));
});
