/*
 * Writes a tooltip's text and position into data attributes, and gives the same text to screen
 * readers and keyboard users. It runs after rendering, because it depends on the element's
 * content.
 */
import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

const CONTROL = 'a[href], button, input, select, textarea, summary, [tabindex]:not([tabindex="-1"])';

@Directive({ selector: '[kvTooltip]' })
export class KvTooltipDirective {
  /** An empty text doesn't remove the previous tooltip. */
  readonly kvTooltip = input<string | null>();
  readonly kvPosition = input<string>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const text = this.kvTooltip();
      if (!text) return;
      element.setAttribute('data-position', this.kvPosition() || 'top center');
      element.setAttribute('data-tooltip', text);

      const isControl = element.matches(CONTROL);
      // An element with its own text keeps that as its name; an icon gets its name from the
      // tooltip.
      if (element.textContent.trim()) {
        element.setAttribute('aria-description', text);
      } else {
        element.setAttribute('aria-label', text);
        if (!isControl) element.setAttribute('role', 'img');
      }
      // Avoids a second tab stop around or inside a control.
      if (!isControl && !element.closest(CONTROL) && !element.querySelector(CONTROL)) element.tabIndex = 0;
    });
  }
}
