import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import type { DoctorProfile } from '@model/records/doctor-profile';

/** A short fact about a record, shown in the record's table row. Labels with an `action` can be clicked. */
export interface RowLabel<Action extends string = string> {
  picture?: DoctorProfile['profilePicture'];
  /** Icon names, optionally with a colour: "green circle". */
  icons?: readonly string[];
  text?: string;
  /** The name of the icon after the text, such as "green check". */
  state?: string;
  tooltip: string;
  colour?: 'blue' | 'teal' | 'violet' | 'pink' | 'olive' | 'brown' | 'yellow' | 'orange' | 'red' | 'grey';
  isFaint?: boolean;
  action?: Action;
}

/** Removes the falsy entries, so that a label can depend on a condition: `presentLabels([isNew && { … }, …])`. */
export const presentLabels = <Action extends string>(
  labels: readonly (RowLabel<Action> | undefined | null | false | '' | 0)[],
): RowLabel<Action>[] => labels.filter((label) => !!label);

/** Draws a label. Set `rowLabel` on a button or a link if the label can be clicked, otherwise on a `span`. */
@Component({
  selector: '[rowLabel]',
  template: `
    @if (rowLabel().picture; as picture) {
      <doctor-portrait size="20" [picture]="picture" />
    }
    @for (icon of rowLabel().icons; track $index) {
      <i class="{{ icon }} icon" aria-hidden="true"></i>
    }
    @if (rowLabel().text; as text) {
      <span class="text">{{ text }}</span>
    }
    @if (rowLabel().state; as state) {
      <i class="{{ state }} icon" aria-hidden="true"></i>
    }
  `,
  styleUrl: './row-label.css',
  host: {
    '[class]': '"ui " + (rowLabel().colour ?? "plain") + " label"',
    '[class.faint]': 'rowLabel().isFaint',
    '[attr.data-tooltip]': 'rowLabel().tooltip',
    '[attr.aria-label]': 'name()',
    '[attr.role]': 'isOnlyRead ? "img" : null',
  },
  imports: [DoctorPortrait],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RowLabelComponent {
  readonly rowLabel = input.required<RowLabel>();
  protected readonly isOnlyRead = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.matches('span');

  protected name(): string {
    const { text, tooltip } = this.rowLabel();
    return text ? `${text}: ${tooltip}` : tooltip;
  }
}
