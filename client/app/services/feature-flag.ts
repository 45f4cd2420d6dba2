import { computed, Signal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { flagPublications } from '@model/tables/feature-flags';
import { cachedForUser } from './cached-for-user';

/**
 * Whether a feature switch is on, live, for as long as the calling component lives; undefined until that is
 * known. A switch that the server doesn't have is off. The record is asked for only while it is wanted.
 */
export function featureFlag(
  publication: keyof typeof flagPublications,
  isWanted: () => boolean = () => true,
): Signal<boolean | undefined> {
  const { ready, isRefused } = subscribeTo(publication, () => (isWanted() ? [] : null));
  const flag = liveRecord(FeatureFlags, ({ label }) => label === flagPublications[publication].label);
  return computed(() => isWanted() && (flag()?.active ?? (ready() || isRefused() ? false : undefined)));
}

/** A feature switch whose state at the last visit stands until the present one is known: no entry moves. */
export const cachedFlag = (publication: keyof typeof flagPublications): Signal<boolean> =>
  cachedForUser(publication, featureFlag(publication));

/**
 * The same for what would move its neighbours: false until the switch was known once, and meanwhile the place of what
 * depends on it is kept free.
 */
export function cachedFlagState(publication: keyof typeof flagPublications): Signal<'on' | 'off' | false> {
  const flag = featureFlag(publication);
  return cachedForUser(`${publication}-place`, () => {
    const isOn = flag();
    return isOn === undefined ? undefined : isOn ? 'on' : 'off';
  });
}
