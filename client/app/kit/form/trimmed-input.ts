import { Directive, inject } from '@angular/core';
import { NgControl } from '@angular/forms';

/** Removes spaces at both ends, which phone keyboards and copied links add. Use it for codes, user names and links. */
@Directive({ selector: 'input[trimmed]', host: { '(input)': 'trim($event)' } })
export class TrimmedInputDirective {
  private readonly field = inject(NgControl);

  protected trim({ target }: Event): void {
    // Don't read the control's value, because it isn't up to date while a word is being composed.
    const { value } = target as HTMLInputElement;
    if (value !== value.trim()) this.field.control!.setValue(value.trim());
  }
}
