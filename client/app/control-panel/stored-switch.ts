/*
 * Shows a stored boolean as a toggle and saves changes through a function from the parent. A click
 * hands the new value and the promise of the save to `choice`, whose value drives both the switch
 * and its text.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { KvSwitchDirective } from '@app/kit/switch';
import { optimisticValue } from '@app/services/optimistic-value';

/**
 * Numbers the instances, so that each label's `for` points to its own input.
 */
let switches = 0;

@Component({
  selector: 'stored-switch',
  template: `
    <span class="ui toggle checkbox">
      <input
        [id]="id"
        [kvSwitch]="choice.value()"
        [disabled]="isLocked()"
        [attr.aria-label]="name()"
        [attr.aria-describedby]="noteId()"
        (change)="toggle()"
      />
      <label [for]="id">{{ texts()[choice.value() ? 0 : 1] }}</label>
    </span>
  `,
  styles: `
    label {
      min-width: 2.1rem;
    }
  `,
  imports: [KvSwitchDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StoredSwitch {
  protected readonly id = `stored-switch-${++switches}`;
  readonly name = input.required<string>();
  /** The id of a text that describes the switch for screen readers. */
  readonly noteId = input<string>();
  /**
   * The order matters: the template takes index 0 when the switch is on and 1 when it is off.
   */
  readonly texts = input<readonly [on: string, off: string]>(['ON', 'OFF']);
  readonly stored = input.required<boolean>();
  readonly isLocked = input(false);
  /** The first argument for `save`, usually the record's id. */
  readonly subject = input.required<string>();
  readonly save = input.required<(subject: string, isOn: boolean) => Promise<unknown>>();

  protected readonly choice = optimisticValue(
    () => this.stored(),
    () => `Nu s-a putut schimba „${this.name()}”.`,
  );

  protected toggle(): void {
    // Computed once from the displayed value, so that `choice` and the parent's function get the
    // same boolean.
    const isOn = !this.choice.value();
    void this.choice.save(isOn, this.save()(this.subject(), isOn));
  }
}
