/*
 * Draws one section of a dialog, with a tinted heading and an icon above the content that the
 * parent projects.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'dialog-section',
  template: `
    <h2>
      <i class="{{ icon() }} icon" aria-hidden="true"></i>
      {{ heading() }}
    </h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
    }
    :host:not(:first-child) {
      margin-top: 1rem;
    }
    h2 {
      display: flex;
      align-items: center;
      gap: 0.5rem;
      margin: 0 0 0.5rem;
      padding: 0.6rem 0.75rem;
      border-radius: var(--radius);
      background: var(--primary-tint);
    }
    .icon {
      width: auto;
      margin: 0;
      color: var(--primary);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogSection {
  /**
   * Becomes part of the class attribute: the value clock gives the classes clock and icon.
   */
  readonly icon = input.required<string>();
  readonly heading = input.required<string>();
}
