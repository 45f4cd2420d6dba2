import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';
import { DoctorPortrait } from '@app/doctor-profile/doctor-portrait';
import type { DoctorProfile } from '@model/records/doctor-profile';

/** One thing that a row tells about its record, briefly. `Action` names what a press on it opens or does. */
export interface RowLabel<Action extends string = string> {
  /** Whom it is about. */
  picture?: DoctorProfile['profilePicture'];
  /** Names of the kit's icons. One that tells a state has its colour before its name: "green circle". */
  icons?: readonly string[];
  text?: string;
  /** An icon after the text: "green check". */
  state?: string;
  /** The same in plain words. */
  tooltip: string;
  colour?: 'blue' | 'teal' | 'violet' | 'pink' | 'olive' | 'brown' | 'yellow' | 'orange' | 'red' | 'grey';
  /** It matters less here. */
  isFaint?: boolean;
  action?: Action;
}

/** Leaves out what there is no reason to tell: `presentLabels([isNew && { … }, …])`. */
export const presentLabels = <Action extends string>(
  labels: readonly (RowLabel<Action> | undefined | null | false | '' | 0)[],
): RowLabel<Action>[] => labels.filter((label) => !!label);

/** Draws a label: on a `span` where there is only something to read, else on a button or a link. */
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
