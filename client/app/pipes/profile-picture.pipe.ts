/*
 * Finds a user's profile picture, given the record or an id to look up in `Users`. The first role
 * alone selects the profile: "doctor" reads `doctorProfile`. Without a user or a role there is no
 * picture.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { Users } from '@app/data/collections';
import type { PictureReference } from '@model/records/picture';
import type { Person } from './display-name.pipe';

export function profilePicture(
  value: Person | string | null | undefined,
): PictureReference | null | undefined {
  const user = typeof value === 'string' ? Users.get(value) : value;
  const role = user?.roles?.[0];
  return role && user[`${role}Profile` as const]?.profilePicture;
}

/** Impure, because the user's record may load later. */
@Pipe({ name: 'profilePicture', pure: false })
export class ProfilePicturePipe implements PipeTransform {
  transform = profilePicture;
}
