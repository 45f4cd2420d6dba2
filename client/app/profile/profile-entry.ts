import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** An entry of the profile page: an icon, a text and an optional control. */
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
  /** The name of the entry's icon. */
  readonly profileEntry = input.required<string>();
}
