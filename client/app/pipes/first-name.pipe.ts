/*
 * Chooses the profile as displayName does, and uses the e-mail address if no profile has a full
 * name.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { firstEmail, namedProfile, Person } from './display-name.pipe';

@Pipe({ name: 'firstName' })
export class FirstNamePipe implements PipeTransform {
  transform(user: Person | null | undefined): string {
    return user ? (namedProfile(user)?.firstName ?? firstEmail(user)) : '';
  }
}
