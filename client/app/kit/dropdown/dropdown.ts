import { afterEveryRender, Directive, ElementRef, inject, input, output } from '@angular/core';

/** A native select box that shows `value`: the user's choice is reverted unless `value` changes too. */
@Directive({
  selector: 'select[kv-dropdown]',
  host: { '(change)': 'valueChange.emit(box.value)' },
})
export class KvDropdownDirective {
  readonly value = input('');
  readonly valueChange = output<string>();
  protected readonly box = inject<ElementRef<HTMLSelectElement>>(ElementRef).nativeElement;

  constructor() {
    // Select the value after every render, because its option may load later.
    afterEveryRender({
      mixedReadWrite: () => {
        if (this.box.value !== this.value()) this.box.value = this.value();
      },
    });
  }
}
