/*
 * Lets an administrator put a doctor into another group or take the doctor out. The select and the
 * button both end in change, the button with an empty text, so there is a single path for saving.
 * The parent supplies the current group and does the saving.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { optimisticValue } from '@app/services/optimistic-value';
import type { User } from '@model/records/user';

@Component({
  selector: 'doctor-group',
  template: `
    <select
      kv-dropdown
      [attr.aria-label]="'Grupul: ' + (doctor() | displayName)"
      [value]="choice.value()"
      (valueChange)="change($event)"
    >
      <option value="" disabled>Niciun grup setat</option>
      @for (number of numbers(); track number) {
        <option [value]="number">Grupul {{ number }}</option>
      }
    </select>
    <button type="button" class="ui basic negative button" [disabled]="!choice.value()" (click)="change('')">
      Sterge din grup
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
    select {
      box-sizing: border-box;
      flex: 1 1 6rem;
      min-width: 0;
    }
    button {
      flex: none;
      white-space: nowrap;
    }
  `,
  imports: [DisplayNamePipe, KvDropdownDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorGroup {
  readonly doctor = input.required<User>();
  /** The group's number, or an empty text if the doctor has no group. */
  readonly group = input.required<string>();
  /**
   * Shown as they are, so the number 0 reads "Grupul 0".
   */
  readonly numbers = input.required<readonly number[]>();
  readonly save = input.required<(doctorId: string, group: string) => Promise<unknown>>();

  /**
   * The group is wrapped in a function because a required input can't be read yet while the fields
   * are being initialised.
   */
  protected readonly choice = optimisticValue(
    () => this.group(),
    'Grupul doctorului nu a putut fi schimbat.',
  );

  /**
   * Groups are texts here, and that matters for the first one: "0" is a non-empty text, so the
   * delete button stays enabled for it, while the number 0 would count as no group.
   */
  protected change(group: string): void {
    void this.choice.save(group, this.save()(this.doctor()._id, group));
  }
}
