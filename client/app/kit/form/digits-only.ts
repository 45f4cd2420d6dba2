import { Directive } from '@angular/core';

/** Takes no other characters than digits from the keyboard. Whatever is pasted is left to the field's rules. */
@Directive({
  selector: 'input[digitsOnly]',
  host: { inputmode: 'numeric', '(beforeinput)': 'judge($event)' },
})
export class DigitsOnlyDirective {
  protected judge(event: InputEvent): void {
    if (event.inputType === 'insertText' && /\D/.test(event.data ?? '')) event.preventDefault();
  }
}
