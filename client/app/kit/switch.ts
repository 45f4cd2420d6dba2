import { afterEveryRender, Directive, ElementRef, inject, input } from '@angular/core';

/** A "ui toggle checkbox" that shows `kvSwitch`: the user's change is reverted unless the value changes too. */
@Directive({ selector: 'input[kvSwitch]', host: { type: 'checkbox', role: 'switch' } })
export class KvSwitchDirective {
  readonly kvSwitch = input.required<boolean>();

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    afterEveryRender({ write: () => (field.checked = this.kvSwitch()) });
  }
}
