/*
 * Lays out an entry inside its host element: the named icon, the projected text, any projected
 * control or picture, and an arrow at the end.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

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
  readonly profileEntry = input.required<string>();
}
