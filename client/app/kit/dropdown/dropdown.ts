import { afterEveryRender, Directive, ElementRef, inject, input, output } from '@angular/core';

/**
 * The browser's own selection box in the kit's look. It shows the option of its value and nothing else: also after a
 * choice of the user's that came to nothing.
 */
@Directive({
  selector: 'select[kv-dropdown]',
  host: { '(change)': 'valueChange.emit(box.value)' },
})
export class KvDropdownDirective {
  readonly value = input('');
  readonly valueChange = output<string>();
  protected readonly box = inject<ElementRef<HTMLSelectElement>>(ElementRef).nativeElement;

  constructor() {
    // Options may come later than the value that chooses one of them.
    afterEveryRender({
      mixedReadWrite: () => {
        if (this.box.value !== this.value()) this.box.value = this.value();
      },
    });
  }
}
