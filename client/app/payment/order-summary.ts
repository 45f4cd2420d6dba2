/*
 * Lays out the summary of an order as a description list. `OrderSummary` places the caller's rows
 * first, then its own row with the terms, and finally any content marked `afterTerms`, wherever
 * the caller wrote it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { publicSiteUrl } from '@model/deployment';

/**
 * Matches only a `div`, which HTML allows as a wrapper for `dt` and `dd` inside a `dl`. The label
 * stands above the value on narrow screens and beside it from 768px.
 */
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
  /**
   * Shares its name with the selector's attribute, so one binding both creates the row and sets
   * its label.
   */
  readonly summaryRow = input.required<string>();
}

/** Summarizes an order before it is sent. Expects rows marked `div[summaryRow]` as content. */
@Component({
  selector: 'order-summary',
  template: `
    <h2 class="step-name" tabindex="-1">{{ title() }}</h2>
    <dl>
      <ng-content />
      <div [summaryRow]="'Termeni și condiții' | i18n">
        <a target="_blank" rel="noopener" [href]="termsUrl">{{ 'click aici pentru detalii' | i18n }}</a>
      </div>
      <ng-content select="[afterTerms]" />
    </dl>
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
  imports: [SummaryRow, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderSummary {
  /**
   * The heading's `tabindex` of -1 lets scripts focus it but keeps it out of the Tab order.
   */
  readonly title = input.required<string>();

  protected readonly termsUrl = publicSiteUrl('terms-and-conditions.html');
}
