/*
 * Renders one numbered step of a dialog, with a heading above the projected content.
 */
import { ChangeDetectionStrategy, Component, input, ViewEncapsulation } from '@angular/core';

/**
 * The number comes from a CSS counter, so it follows the order on the page: the third step shows
 * 3. The selectors start with dialog-step because unscoped styles would otherwise reach other
 * elements.
 */
@Component({
  selector: 'dialog-step',
  template: `
    <h3>{{ heading() }}</h3>
    <ng-content />
  `,
  styles: `
    dialog-step {
      display: block;
      line-height: 1.4;
      counter-increment: step;
    }
    dialog-step > :is(h3, p) {
      margin: 0;
    }
    dialog-step > h3::before {
      content: counter(step);
      margin-right: 0.5rem;
      color: var(--primary);
      font-size: var(--text-title);
      line-height: 1;
    }
  `,
  // Apply the styles to the projected paragraphs too.
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogStep {
  readonly heading = input.required<string>();
}
