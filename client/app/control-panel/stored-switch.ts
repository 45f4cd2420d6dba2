import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { KvSwitchDirective } from '@app/kit/switch';
import { optimisticValue } from '@app/services/optimistic-value';

let switches = 0;

/** A switch that stands as the server has it, but for the moment that a change takes. */
@Component({
  selector: 'stored-switch',
  template: `
    <span class="ui toggle checkbox">
      <input
        [id]="id"
        [kvSwitch]="choice.value()"
        [disabled]="isLocked()"
        [attr.aria-label]="name()"
        (change)="toggle()"
      />
      <label [for]="id">{{ texts()[choice.value() ? 0 : 1] }}</label>
    </span>
  `,
  styles: `
    /* As wide for "ON" as for "OFF". */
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
  /** What it reads while it is on, and while it is off. */
  readonly texts = input<readonly [on: string, off: string]>(['ON', 'OFF']);
  readonly stored = input.required<boolean>();
  /** It can't be switched for now. */
  readonly isLocked = input(false);
  /** What is switched on or off, as `save` wants it named. */
  readonly subject = input.required<string>();
  readonly save = input.required<(subject: string, isOn: boolean) => Promise<unknown>>();

  protected readonly choice = optimisticValue(
    () => this.stored(),
    () => `Nu s-a putut schimba „${this.name()}”.`,
  );

  protected toggle(): void {
    const isOn = !this.choice.value();
    void this.choice.save(isOn, this.save()(this.subject(), isOn));
  }
}
