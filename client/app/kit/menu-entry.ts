import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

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
  /** Defaults to the name. Pass an empty text if the entry has a tooltip. */
  readonly title = input<string>();
  readonly hasLabel = input(false);
  /** A number, or true for a dot. */
  readonly badge = input<number | boolean>();
  /** "within" highlights the entry without marking it as the current page for screen readers. */
  readonly isCurrent = input<boolean | 'within'>(false);
}
