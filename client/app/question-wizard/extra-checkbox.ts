/*
 * Shows a checkbox for an extra, with its price if there is one, and displays the projected
 * content while it is checked. The parent owns the control and creates the content, even while the
 * checkbox is off. When the user clicks, `onToggle` informs the parent and then logs the event.
 * Setting the control from code updates the checkbox, but does neither.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';

/**
 * Shared by all instances and never reduced, so that no id repeats on the page.
 */
let options = 0;

@Component({
  selector: 'extra-option',
  template: `
    <div class="ui checkbox">
      <input type="checkbox" [id]="id" [formControl]="control()" (change)="onToggle()" />
      <label [for]="id">
        {{ name() }}
        @if (price()) {
          <span class="price" [class.beside]="isPriceBeside()">{{ price() }}</span>
        }
      </label>
    </div>
    @if (control().value) {
      <div class="content"><ng-content /></div>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 0.35rem 1rem;
      border: 1px solid var(--line);
      border-radius: var(--radius);
    }
    .price {
      font-weight: 600;
    }
    .content {
      display: grid;
      gap: 1rem;
      padding: 0.5rem 0 0.75rem;
    }
    .content:empty {
      display: none;
    }
    .price::before {
      content: '\\a0—\\a0';
    }
    @media (max-width: 767px) {
      .price:not(.beside) {
        display: block;
      }
      .price:not(.beside)::before {
        content: none;
      }
    }
  `,
  imports: [ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExtraCheckbox {
  private readonly analytics = inject(AnalyticsService);

  readonly control = input.required<FormControl<boolean>>();
  readonly name = input.required<string>();
  readonly price = input('');
  /**
   * Matters only up to a width of 767px, where the price otherwise moves to a line of its own,
   * without the dash.
   */
  readonly isPriceBeside = input(false, { transform: booleanAttribute });
  readonly event = input.required<string>();
  readonly toggled = output<boolean>();

  /**
   * Ties the label to its checkbox. The counter goes up before it is read, so the first id is
   * `extra-1`.
   */
  protected readonly id = `extra-${++options}`;

  protected onToggle(): void {
    // Read from the control, not from the DOM event, so the control must already hold the new
    // state.
    const isOn = this.control().value;
    this.toggled.emit(isOn);
    this.analytics.log(this.event(), analyticsAction`${isOn}`);
  }
}
