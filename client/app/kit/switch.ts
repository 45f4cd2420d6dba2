import { afterEveryRender, Directive, ElementRef, inject, input } from '@angular/core';

/**
 * The field of a switch ("ui toggle checkbox"). It shows its value and nothing else: also after a change of the
 * user's that came to nothing.
 */
@Directive({ selector: 'input[kvSwitch]', host: { type: 'checkbox', role: 'switch' } })
export class KvSwitchDirective {
  readonly kvSwitch = input.required<boolean>();

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    afterEveryRender({ write: () => (field.checked = this.kvSwitch()) });
  }
}
