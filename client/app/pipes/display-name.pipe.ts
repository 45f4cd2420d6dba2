import { Pipe, PipeTransform } from '@angular/core';
import type { User } from '@model/records/user';

/** A user, or what a returning visitor's cookie remembers of one. */
export type Person = Omit<User, '_id'>;

/** The profile that names the user: that of the first of the user's roles to hold both names. */
export const namedProfile = (user: Person) =>
  (['admin', 'doctor', 'patient'] as const)
    .filter((role) => user.roles?.includes(role))
    .map((role) => user[`${role}Profile` as const])
    .find((profile) => profile?.firstName && profile.lastName);

export const firstEmail = (user: Person): string => user.emails?.[0]?.address ?? '';

/** The user's full name, a doctor's with its prefix, or else the e-mail address. */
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
