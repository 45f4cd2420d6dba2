/*
 * Loads the feature-flag script, creates one client and keeps its user attributes current.
 * `setAttributes` runs once without an ID at creation and again when a caller knows the user; each
 * call waits for the same client promise.
 */
import { inject, Injectable } from '@angular/core';
import { getFeatureFlagClientKey, isProd, publicSettings } from '@model/deployment';
import { AnalyticsService } from '@app/services/analytics.service';
import { loadScript } from '@app/services/load-script';
import type { FeatureFlagClient } from '@app/services/page-globals';

const UNKNOWN_DEVICE = 'foo';

const deviceId = (): Promise<string> =>
  new Promise((resolve) => {
    // Without analytics, browsers share this one fallback ID.
    if (!window.analytics) resolve(UNKNOWN_DEVICE);
    // Read `window.analytics` again in the callback: the loaded script has replaced it.
    else window.analytics.ready(() => resolve(window.analytics!.user().anonymousId()));
  });

/**
 * Connects the external feature-flag service, and reports its experiments to product analytics. Screens read their
 * flags with `featureFlag` instead.
 */
@Injectable({ providedIn: 'root' })
export class FeatureFlagClientService {
  private readonly analytics = inject(AnalyticsService);
  /**
   * Never rejects: a failed script load gives undefined, just like missing settings, and
   * `setAttributes` then does nothing.
   */
  private readonly client = this.createClient().catch(() => undefined);

  constructor() {
    void this.setAttributes();
  }

  async setAttributes(id?: string): Promise<void> {
    const client = await this.client;
    if (!client) return;
    // An absent ID adds no `id` key. The device ID is included each time, because the new
    // attributes replace the old ones.
    client.setAttributes({ ...(id && { id }), deviceId: await deviceId() });
    await client.refreshFeatures().catch(() => undefined);
  }

  private async createClient(): Promise<FeatureFlagClient | undefined> {
    const { growthBookApiHost: apiHost, growthBookScript } = publicSettings;
    const clientKey = getFeatureFlagClientKey();
    if (!apiHost || !growthBookScript || !clientKey) return undefined;
    await loadScript(growthBookScript);
    return new window.growthbook!.GrowthBook({
      apiHost,
      clientKey,
      enableDevMode: !isProd(),
      trackingCallback: (experiment, result) =>
        this.analytics.segmentTrack('Experiment Viewed', {
          experimentId: experiment.key,
          variationId: result.key,
        }),
    });
  }
}
