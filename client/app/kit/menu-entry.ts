import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** What a link or a button of a menu looks like: an icon, a label where there is room, a badge. */
@Component({
  selector: '[menuEntry]',
  template: `
    @if (icon()) {
      <i class="{{ icon() }} icon" aria-hidden="true"></i>
    }
    <ng-content />
    <span [class.visually-hidden]="!hasLabel()">{{ name() }}</span>
    @if (badge() === true) {
      <span class="badge dot">
        <span class="visually-hidden">({{ 'nou' | i18n }})</span>
      </span>
    } @else if (badge()) {
      <span class="badge">{{ badge() }}</span>
    }
  `,
  styleUrl: './menu-entry.css',
  host: {
    '[title]': 'title() ?? name()',
    '[class.labelled]': 'hasLabel()',
    '[class.current]': 'isCurrent()',
    '[attr.aria-current]': 'isCurrent() === true || null',
  },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MenuEntryComponent {
  readonly name = input.required<string>({ alias: 'menuEntry' });
  readonly icon = input<string>();
  /** The name, unless told otherwise: an entry with a tooltip needs none. */
  readonly title = input<string>();
  /** Shows the name; otherwise it is only read out. */
  readonly hasLabel = input(false);
  /** A number, or true for a dot without one. */
  readonly badge = input<number | boolean>();
  /** Within what it leads to, and at another entry: it is highlighted too, but that one is the current one. */
  readonly isCurrent = input<boolean | 'within'>(false);
}
