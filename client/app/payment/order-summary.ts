import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What the patient is about to send. Its rows are `div[summaryRow]`. */
@Component({
  selector: 'order-summary',
  template: `
    <h2>{{ title() }}</h2>
    <dl><ng-content /></dl>
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      margin: 0 0 0.5rem;
    }
    dl {
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderSummary {
  /** Translated already. */
  readonly title = input.required<string>();
}

@Component({
  selector: 'div[summaryRow]',
  template: `
    <dt>{{ summaryRow() }}</dt>
    <dd><ng-content /></dd>
  `,
  styles: `
    :host {
      padding: 0.5rem 0;
      border-top: 1px solid var(--line);
    }
    dt {
      color: var(--muted);
      font-size: var(--text-small);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
    @media (min-width: 768px) {
      :host {
        display: grid;
        grid-template-columns: 12rem minmax(0, 1fr);
        gap: 1rem;
      }
      dt {
        font-size: inherit;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SummaryRow {
  /** What the row is about, already translated. */
  readonly summaryRow = input.required<string>();
}
