/*
 * Shows a switch for each notification channel that the bound object contains, and writes changes
 * back through the two-way model. Also tells whether at least one channel is on.
 */
import { ChangeDetectionStrategy, Component, computed, input, model } from '@angular/core';
import { KvSwitchDirective } from '@app/kit/switch';
import type { NotificationChannels } from '@model/contract/notifications';

type Channel = keyof NotificationChannels;

/**
 * The order of these keys is the order of the switches.
 */
const names: Record<Channel, string> = { app: 'App', push: 'Push', email: 'Email', sms: 'SMS' };

/**
 * An object without channels gives false.
 */
export const isOnAnyChannel = (channels: NotificationChannels): boolean =>
  Object.values(channels).some((isOn) => isOn);

/**
 * Shared by all instances, so that two groups on a page get different ids and each label switches
 * its own input.
 */
let groups = 0;

@Component({
  selector: 'notification-channels',
  template: `
    @for (channel of offered(); track channel) {
      <span class="ui toggle checkbox">
        <input
          [id]="id + channel"
          [kvSwitch]="!!channels()[channel]"
          [disabled]="channel === 'sms' && !hasPhone()"
          (change)="toggle(channel)"
        />
        <label [for]="id + channel">{{ names[channel] }}</label>
      </span>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(8rem, 1fr));
    }
  `,
  host: { role: 'group', 'aria-label': 'Canale' },
  imports: [KvSwitchDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationChannelsComponent {
  readonly channels = model.required<NotificationChannels>();
  readonly hasPhone = input(false);

  protected readonly id = `channels-${++groups}-`;
  protected readonly names = names;
  /**
   * The presence of the key counts, not its value: { app: true, email: false } offers two
   * switches, and push and sms stay hidden.
   */
  protected readonly offered = computed(() =>
    (Object.keys(names) as Channel[]).filter((channel) => channel in this.channels()),
  );

  protected toggle(channel: Channel): void {
    // Makes a new object, because a signal ignores a change inside the same one.
    this.channels.update((channels) => ({ ...channels, [channel]: !channels[channel] }));
  }
}
