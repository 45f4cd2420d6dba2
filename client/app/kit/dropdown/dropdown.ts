import { afterEveryRender, Directive, ElementRef, inject, model } from '@angular/core';

/** The browser's own selection box in the kit's look, with the value of the chosen option. */
@Directive({
  selector: 'select[kv-dropdown]',
  host: { '(change)': 'value.set(box.value)' },
})
export class KvDropdownDirective {
  readonly value = model('');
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
