/*
 * Shows the feature flags in the control panel and forwards switch changes to the server. The
 * subscription supplies the records, and the live query over them waits until that subscription is
 * ready. Neither handler writes to `flags`, so a new state reaches the list through the collection
 * and not through the handler.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { FlagTypes } from '@model/tables/feature-flags';
import { DoctorCategories } from '@model/tables/specialties';
import { CollapsibleList } from './shared/collapsible-list';
import { StoredSwitch } from './stored-switch';

/**
 * Keyed by the flag's label, not its id. `Partial` makes a lookup give `string | undefined`,
 * because flags without a note have no entry here.
 */
const notes: Partial<Record<string, string>> = {
  [FlagTypes.PAYMENT.label]: 'Pe OFF, pacienții nu mai pot scrie întrebări, nici gratuite.',
  [FlagTypes.SCHEDULED_EVENTS.label]: 'Pe OFF, nici conversațiile nu mai expiră.',
  [FlagTypes.VIDEO_CONSULTATIONS.label]: 'Programările video țin de „Video Meetings”.',
};

@Component({
  selector: 'features',
  templateUrl: './features.html',
  styleUrl: './features.css',
  imports: [CollapsibleList, StoredSwitch],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class FeaturesComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly subscription = subscribeTo('featureFlags');

  // Empty until all flags have loaded.
  protected readonly flags = liveQuery(FeatureFlags, () => this.subscription.ready());
  protected readonly notes = notes;
  protected readonly videoFilesLabel = FlagTypes.VIDEO_FILES.label;
  protected readonly categories = DoctorCategories;

  /**
   * An arrow function in a field keeps `this` when it is handed over as a plain value. It returns
   * the promise of the call, so whoever runs it can wait for the server.
   */
  protected readonly toggleState = (flagId: string, isActive: boolean) =>
    this.connection.call('toggleFlagState', flagId, isActive);
  protected readonly toggleVideoFlagSettingsForCategory = (category: string, isSupported: boolean) =>
    this.connection.call('updateVideoFlagSettingForCategory', category, isSupported);
}
