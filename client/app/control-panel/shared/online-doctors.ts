import { computed, Signal } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { User } from '@model/records/user';

/**
 * The doctors who are online, live, for as long as the calling component lives. Undefined until they are here, and while
 * they aren't wanted.
 */
export function onlineDoctors(
  publication: 'onlineDoctors' | 'assignDoctors' | 'doctors' = 'onlineDoctors',
  isWanted: () => boolean = () => true,
): Signal<readonly User[] | undefined> {
  const subscription = subscribeTo(publication, () => (isWanted() ? [] : null));
  const doctors = liveQuery(
    Users,
    ({ roles, doctorProfile }) => roles?.includes('doctor') && doctorProfile?.status === 'green',
  );
  return computed(() => (subscription.ready() ? doctors() : undefined));
}
