import { Directive, inject, input, output } from '@angular/core';
import { NgControl } from '@angular/forms';

/** Prevents changes to the start of a text area, which contains text that was already sent. */
@Directive({
  selector: 'textarea[sentText]',
  host: {
    '(focus)': 'remember($event)',
    '(beforeinput)': 'remember($event)',
    '(input)': 'check($event)',
  },
})
export class ReadonlyPrefix {
  readonly sentText = input.required<string>();
  /** Emits after each edit: true if the edit was undone, because it changed the sent text. */
  readonly refused = output<boolean>();

  private readonly field = inject(NgControl);
  private before = { value: '', caret: 0 };

  /** Runs after each edit too, because spelling extensions edit without a `beforeinput` event. */
  protected remember({ target }: Event): void {
    const { value, selectionStart } = target as HTMLTextAreaElement;
    if (value.startsWith(this.sentText())) this.before = { value, caret: selectionStart };
  }

  protected check(event: Event): void {
    const area = event.target as HTMLTextAreaElement;
    const isRefused = !area.value.startsWith(this.sentText());
    if (isRefused) {
      const { value, caret } = this.before;
      this.field.control!.setValue(value || this.sentText());
      area.setSelectionRange(caret, caret);
    } else this.remember(event);
    this.refused.emit(isRefused);
  }
}
