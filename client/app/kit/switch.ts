import { afterEveryRender, Directive, ElementRef, inject, input } from '@angular/core';

/** A "ui toggle checkbox". A click is reverted unless the parent component then changes `kvSwitch`. */
@Directive({ selector: 'input[kvSwitch]', host: { type: 'checkbox', role: 'switch' } })
export class KvSwitchDirective {
  readonly kvSwitch = input.required<boolean>();

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    afterEveryRender({ write: () => (field.checked = this.kvSwitch()) });
  }
}
