import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** One of the steps that a dialog explains. They number themselves. */
@Component({
  selector: 'dialog-step',
  template: `
    <h3>{{ heading() }}</h3>
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      min-height: 3rem;
      padding-left: 3rem;
      counter-increment: step;
    }
    h3 {
      margin: 0 0 0.25rem;
    }
    h3::before {
      content: counter(step);
      position: absolute;
      top: 0;
      left: 0.75rem;
      color: var(--primary);
      font-size: 2rem;
      line-height: 1;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogStep {
  /** Translated already. */
  readonly heading = input.required<string>();
}
