import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/**
 * A line of the profile page that leads somewhere or does something: an icon, its text, and at the end a label
 * or a control. A link without an address looks disabled.
 */
@Component({
  selector: '[profileEntry]',
  template: `
    <i class="{{ profileEntry() }} icon" aria-hidden="true"></i>
    <span class="text"><ng-content /></span>
    <ng-content select=".ui, img, select" />
    <i class="angle right icon" aria-hidden="true"></i>
  `,
  styleUrl: './profile-entry.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileEntry {
  /** The icon's name. */
  readonly profileEntry = input.required<string>();
}
