import { computed, Signal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { flagPublications } from '@model/tables/feature-flags';
import { cachedForUser } from './cached-for-user';

/**
 * Creates a signal that is true while the feature flag is on, and undefined while the flag is loading. While `isWanted`
 * returns false, the signal is false and the flag isn't loaded.
 */
export function featureFlag(
  publication: keyof typeof flagPublications,
  isWanted: () => boolean = () => true,
): Signal<boolean | undefined> {
  const { ready, isRefused } = subscribeTo(publication, () => (isWanted() ? [] : null));
  const flag = liveRecord(FeatureFlags, ({ label }) => label === flagPublications[publication].label);
  return computed(() => isWanted() && (flag()?.active ?? (ready() || isRefused() ? false : undefined)));
}

/** Like `featureFlag`, but false for visitors, and with the stored value, if any, while loading. */
export const cachedFlag = (publication: keyof typeof flagPublications): Signal<boolean> =>
  cachedForUser(publication, featureFlag(publication));

/** Like `cachedFlag`, but distinguishes a flag that is off from an unknown flag. */
export function cachedFlagState(publication: keyof typeof flagPublications): Signal<'on' | 'off' | false> {
  const flag = featureFlag(publication);
  return cachedForUser(`${publication}-place`, () => {
    const isOn = flag();
    return isOn === undefined ? undefined : isOn ? 'on' : 'off';
  });
}
