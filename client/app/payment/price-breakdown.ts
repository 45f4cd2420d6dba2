/*
 * Lists the lines of an order's bill and the total below them. Everything comes from the `order`
 * signal, so the list follows the bill as it changes. Each line gets its label from `nameOf`, and
 * a line without a label is left out, though the total is shown as the bill states it.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import type { PriceLine } from '@model/rules/price-lines';
import { ExtraItem, Extras } from '@model/tables/extras';
import type { OpenOrder } from './open-order';

/**
 * Romanian labels for items that aren't in `Extras`. They also serve as the keys for translation.
 */
const names: Partial<Record<PriceLine['item'], string>> = {
  question: 'Preț de bază întrebare',
  followUp: 'Preț de bază întrebare',
};

/**
 * The first line has no plus sign, and a count is shown only if it isn't zero: a count of 3 adds
 * `(3)`. Lines are tracked by item, so an item should occur once in a bill.
 */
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
    </dl>
    <dl class="total stays-in-sight">
      <dt>{{ 'Preț total' | i18n }}</dt>
      <dd translate="no">
        {{ order().bill().total }} lei
        @if (!isOpinion() && order().reduction.note(); as note) {
          <small translate="yes">({{ note }})</small>
        }
      </dd>
    </dl>
  `,
  host: { '[class.opinion]': 'isOpinion()' },
  styles: `
    :host {
      display: contents;
    }
    dl {
      margin: 0;
    }
    div,
    .total {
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
      position: sticky;
      bottom: var(--foot-bar);
      z-index: 1;
      margin-top: -0.65rem;
      padding-block: 0.75rem;
      border-top: 1px solid var(--line);
      background: var(--surface);
      font-size: var(--text-large);
      font-weight: 600;
    }
    :host(.opinion) > .total {
      top: 0;
      border-bottom: 1px solid var(--line);
    }
    @media (max-height: 34rem) {
      .total {
        position: static;
      }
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
  /** True for a second opinion, which sends a copy of an existing question to another doctor. */
  readonly isOpinion = input(false, { transform: booleanAttribute });

  protected nameOf({ item }: PriceLine): string | undefined {
    // Checks own keys only, so that an inherited property name can't pass for an extra. An item
    // found here never reaches `names`.
    const extra = Object.hasOwn(Extras, item) && Extras[item as ExtraItem].name;
    // Extras carry both names in their table and skip the translation service. Any language but
    // the default gets the English one.
    if (extra) return this.translate.isDefaultLang ? extra.ro : extra.en;
    return this.translate.instant(names[item]);
  }
}
