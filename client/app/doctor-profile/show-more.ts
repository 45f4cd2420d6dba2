/*
 * Draws a button that asks the parent for more entries, and nothing once `hidden` is zero or less.
 * It keeps no count of its own: the parent handles `more` and then lowers `hidden`.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { TranslatePipe } from '@app/i18n/translate.pipe';

@Component({
  selector: 'show-more',
  template: `
    @if (hidden() > 0) {
      <button type="button" class="ui fluid basic button" [busy]="loading()" (click)="more.emit()">
        {{ 'Afișează mai multe' | i18n }}
        @if (!uncounted()) {
          ({{ hidden() }})
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .ui.button {
      margin: 0.75rem 0 0;
    }
  `,
  imports: [BusyDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ShowMore {
  /** The number of hidden entries or characters. */
  readonly hidden = input.required<number>();
  /**
   * Leaves out the number, so that 12 hidden entries give the bare text instead of one ending in
   * "(12)".
   */
  readonly uncounted = input(false, { transform: booleanAttribute });
  readonly loading = input(false);
  readonly more = output();
}
