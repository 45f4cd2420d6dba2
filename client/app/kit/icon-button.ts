import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';

/**
 * A button or a link that shows nothing but an icon. Its name stands in `title` or `aria-label`. It sends a form only if
 * its `type` says so.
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
  /** The icon's name. */
  readonly iconButton = input.required<string>();

  constructor() {
    const { nativeElement: element } = inject<ElementRef<HTMLElement>>(ElementRef);
    if (element.matches('button:not([type])')) element.setAttribute('type', 'button');
  }
}
