import { ChangeDetectionStrategy, Component, input, ViewEncapsulation } from '@angular/core';

/** One of the steps that a dialog explains. They number themselves. */
@Component({
  selector: 'dialog-step',
  template: `
    <h3>{{ heading() }}</h3>
    <ng-content />
  `,
  styles: `
    /* So tight that a phone shows prices below them. */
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
  // Its paragraphs are written elsewhere.
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogStep {
  /** Translated already. */
  readonly heading = input.required<string>();
}
