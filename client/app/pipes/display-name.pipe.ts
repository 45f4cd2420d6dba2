import { Pipe, PipeTransform } from '@angular/core';
import type { User } from '@model/records/user';

/** A user, or the user data in a returning visitor's cookie. */
export type Person = Omit<User, '_id'>;

/** Returns the user's first profile with a full name, in the order administrator, doctor, patient. */
export const namedProfile = (user: Person) =>
  (['admin', 'doctor', 'patient'] as const)
    .filter((role) => user.roles?.includes(role))
    .map((role) => user[`${role}Profile` as const])
    .find((profile) => profile?.firstName && profile.lastName);

export const firstEmail = (user: Person): string => user.emails?.[0]?.address ?? '';

/** Returns the full name, with a doctor's prefix, or the e-mail address. */
export function displayName(user: Person | null | undefined): string {
  if (!user) return '';
  const profile = namedProfile(user);
  if (!profile) return firstEmail(user);
  const prefix = 'prefix' in profile && profile.prefix ? `${profile.prefix} ` : '';
  return `${prefix}${profile.firstName} ${profile.lastName}`;
}

@Pipe({ name: 'displayName' })
export class DisplayNamePipe implements PipeTransform {
  transform = displayName;
}
