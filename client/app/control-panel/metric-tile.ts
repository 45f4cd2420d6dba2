import { ChangeDetectionStrategy, Component, computed, inject, input, resource } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import type { MetricMethods } from '@model/contract/control-panel';

/** One figure of the platform, asked for when the tile appears and at each press of its button. */
@Component({
  selector: 'metric-tile',
  template: `
    <h2>
      {{ name() }}
      <button
        type="button"
        class="ui icon button"
        [attr.aria-label]="'Actualizează: ' + name()"
        (click)="answer.reload()"
      >
        <i class="redo icon" aria-hidden="true"></i>
      </button>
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MetricTile {
  private readonly connection = inject(PlatformConnection);

  readonly name = input.required<string>();
  readonly method = input.required<keyof MetricMethods>();
  /** Follows the figure; a load of nothing is shown as none. */
  readonly unit = input('');

  protected readonly answer = resource({
    params: this.method,
    loader: ({ params: method }) => this.connection.call(method).catch(() => undefined),
  });
  protected readonly text = computed(() => {
    const value = this.answer.isLoading() ? undefined : this.answer.value();
    if (this.unit()) return value ? `${value}${this.unit()}` : '';
    return value ?? '';
  });
}
