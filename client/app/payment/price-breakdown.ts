import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import type { PriceLine } from '@model/rules/order-lines';
import { ExtraItem, Extras } from '@model/tables/extras';
import type { OpenOrder } from './open-order';

/** What stands here has a name of its own on the bill; extras have theirs, and all others are in the total only. */
const names: Partial<Record<PriceLine['item'], string>> = {
  question: 'Preț de bază întrebare',
  followUp: 'Preț de bază întrebare',
};

/** What a question costs, thing by thing, and what there is to pay in the end. */
@Component({
  selector: 'price-breakdown',
  template: `
    <dl>
      @for (line of order().bill().lines; track line.item) {
        @if (nameOf(line); as name) {
          <div>
            <dt>{{ name }}{{ line.count ? ' (' + line.count + ')' : '' }}</dt>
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
  private readonly translate = inject(TranslateService);

  readonly order = input.required<OpenOrder>();

  protected nameOf({ item }: PriceLine): string | undefined {
    const extra = Object.hasOwn(Extras, item) && Extras[item as ExtraItem].name;
    if (extra) return this.translate.isDefaultLang ? extra.ro : extra.en;
    return this.translate.instant(names[item]);
  }
}
