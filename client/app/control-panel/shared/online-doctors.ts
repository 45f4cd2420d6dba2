/*
 * Provides the doctors whose status is green as a live list, loaded through a chosen publication.
 */
import { computed, Signal } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { User } from '@model/records/user';

/** Returns a signal with the online doctors. Undefined while loading, and while `isWanted` returns false. */
export function onlineDoctors(
  publication: 'onlineDoctors' | 'assignDoctors' | 'doctors' = 'onlineDoctors',
  isWanted: () => boolean = () => true,
): Signal<readonly User[] | undefined> {
  const subscription = subscribeTo(publication, () => (isWanted() ? [] : null));
  // Filters again on the client, because the publication may share this collection with other
  // subscriptions.
  const doctors = liveQuery(
    Users,
    ({ roles, doctorProfile }) => roles?.includes('doctor') && doctorProfile?.status === 'green',
  );
  // Until the subscription is ready the result is undefined, so a partial list isn't taken for a
  // complete one.
  return computed(() => (subscription.ready() ? doctors() : undefined));
}
