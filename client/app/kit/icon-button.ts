import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';

/**
 * A button or link with only an icon, named by `title` or `aria-label`. To submit a form, add `type="submit"`.
 *
 *     <button iconButton="eye" title="Vezi factura" (click)="open()"></button>
 */
@Component({
  selector: 'button[iconButton], a[iconButton]',
  template: '<i class="{{ iconButton() }} icon" aria-hidden="true"></i>',
  host: { class: 'ui icon button' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IconButton {
  readonly iconButton = input.required<string>();

  constructor() {
    const { nativeElement: element } = inject<ElementRef<HTMLElement>>(ElementRef);
    if (element.matches('button:not([type])')) element.setAttribute('type', 'button');
  }
}
