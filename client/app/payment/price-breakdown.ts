import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { PriceLine } from '@model/rules/order-lines';
import type { OpenOrder } from './open-order';

/** Extras first cost something on top of the question. What has no name here is in the total only. */
const names: Partial<Record<PriceLine['item'], string>> = {
  question: 'Preț de bază întrebare',
  followUp: 'Preț de bază întrebare',
  characters: 'Caractere suplimentare',
  priority: 'Întrebare prioritară',
  images: 'Imagini atașate',
  video: 'Video atașat',
  medicalTests: 'Interpretare analize medicale',
  medicalImagistics: 'Interpretare imagistică',
};

/** What a question costs, thing by thing, and what there is to pay in the end. */
@Component({
  selector: 'price-breakdown',
  template: `
    <dl>
      @for (line of order().bill().lines; track line.item) {
        @if (names[line.item]; as name) {
          <div>
            <dt>{{ name | i18n }}{{ line.count ? ' (' + line.count + ')' : '' }}</dt>
            <dd translate="no">{{ $first ? '' : '+' }}{{ line.price }} lei</dd>
          </div>
        }
      }
      <div class="total">
        <dt>{{ 'Preț total' | i18n }}</dt>
        <dd translate="no">
          {{ order().bill().total }} lei
          @if (order().reduction.note(); as note) {
            <small translate="yes">({{ note }})</small>
          }
        </dd>
      </div>
    </dl>
  `,
  styles: `
    dl {
      margin: 0;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 0 1rem;
      padding: 0.35rem 0;
    }
    dd {
      margin: 0 0 0 auto;
      text-align: right;
      white-space: nowrap;
    }
    .total {
      margin-top: 0.35rem;
      padding-top: 0.75rem;
      border-top: 1px solid var(--line);
      font-size: var(--text-large);
      font-weight: 600;
    }
    small {
      display: block;
      color: var(--success);
      font-weight: normal;
      white-space: normal;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PriceBreakdown {
  readonly order = input.required<OpenOrder>();

  protected readonly names = names;
}
