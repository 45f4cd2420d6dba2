/*
 * Shows one named figure with a button that loads it again. The result comes from the parent as a
 * resource, and the displayed text follows its loading, failure and value signals.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { MethodResource } from '@app/data/method-resource';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';

@Component({
  selector: 'metric-tile',
  template: `
    <h2>
      {{ name() }}
      <button iconButton="redo" [kvTooltip]="'Actualizează: ' + name()" (click)="result().reload()"></button>
    </h2>
    <p aria-live="polite">{{ text() }}</p>
  `,
  styles: `
    h2 {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin: 0;
    }
    p {
      min-height: 3.6rem;
      margin: 0;
      font-size: var(--text-figure);
      line-height: 1.2;
      text-align: center;
    }
  `,
  imports: [KvTooltipDirective, IconButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MetricTile {
  readonly name = input.required<string>();
  readonly result = input.required<MethodResource<number>>();
  /** The unit after the figure. If a unit is set, a figure of 0 is hidden. */
  readonly unit = input('');

  /**
   * While loading or after a failure the text is empty, so an old figure is not shown as current.
   * With the unit "%", 12 gives "12%" and 0 gives an empty text; without a unit, 0 stays visible
   * because only a missing value is replaced.
   */
  protected readonly text = computed(() => {
    const { isLoading, hasFailed, value: latest } = this.result();
    const value = isLoading() || hasFailed() ? undefined : latest();
    if (this.unit()) return value ? `${value}${this.unit()}` : '';
    return value ?? '';
  });
}
