import { ChangeDetectionStrategy, Component, input, ViewEncapsulation } from '@angular/core';

/** A step explained in a dialog. A CSS counter numbers the steps. */
@Component({
  selector: 'dialog-step',
  template: `
    <h3>{{ heading() }}</h3>
    <ng-content />
  `,
  styles: `
    /* Tight lines, so that phones also show the prices below the steps. */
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
  // The styles must also apply to the projected paragraphs.
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogStep {
  /** Expects a translated text. */
  readonly heading = input.required<string>();
}
