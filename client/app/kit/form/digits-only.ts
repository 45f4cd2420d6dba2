import { Directive } from '@angular/core';

/** Ignores typed characters other than digits. Pasted text isn't checked. */
@Directive({
  selector: 'input[digitsOnly]',
  host: { inputmode: 'numeric', '(beforeinput)': 'judge($event)' },
})
export class DigitsOnlyDirective {
  protected judge(event: InputEvent): void {
    if (event.inputType === 'insertText' && /\D/.test(event.data ?? '')) event.preventDefault();
  }
}
