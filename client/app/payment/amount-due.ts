/*
 * Displays an amount in lei with an optional note, followed by the parent's projected content.
 * `total` passes through `cutToBani` on binding, so the template never sees the raw number.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { cutToBani } from '@model/rules/bill';

/**
 * `aria-live` lets screen readers announce a new amount, and `tabindex` -1 allows focus from code
 * only. The `ngsp` entity keeps the space before the note, which Angular would otherwise strip.
 */
@Component({
  selector: 'amount-due',
  host: { class: 'amount-due' },
  template: `
    <p aria-live="polite" tabindex="-1">
      {{ 'De plătit' | i18n }}: <b translate="no">{{ total() }} lei</b>&ngsp;
      @if (note()) {
        <small>({{ note() }})</small>
      }
    </p>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
      align-items: center;
    }
    p {
      flex: 1 1 15rem;
      margin: 0;
      font-size: var(--text-large);
    }
    @media (max-width: 767px) {
      p {
        flex-basis: 100%;
      }
    }
    small {
      color: var(--success);
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AmountDue {
  /** In lei. */
  readonly total = input.required({ transform: cutToBani });
  /** A translated text about the applied discount. */
  readonly note = input('');
}
