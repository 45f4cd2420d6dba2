import type { User } from '../../model/records/user';
import type { Backend } from '../backend';
import { RequestContext, isAdmin } from '../ddp/handlers';
import type { TokenPurpose } from './credentials';

/** Returns the user of a valid token. Impersonation tokens are valid only while their creator is an administrator. */
export function userOfToken(
  { credentials, users }: Backend,
  token: unknown,
  purpose: TokenPurpose,
): User | undefined {
  const [userId, ...visitors] = credentials.ownersOf(token, purpose);
  const mayStay = visitors.every((id) => id === userId || isAdmin({ user: users.get(id) }));
  return mayStay ? users.get(userId) : undefined;
}

/** Deletes the account's password, tokens and social logins, and closes all its connections except the caller's. */
export function revokeAccess(
  { credentials, socialLogins, disconnectOthers }: RequestContext,
  userId: string,
): void {
  credentials.forget(userId);
  socialLogins.unlink(userId);
  disconnectOthers(userId);
}

export const hasUnverifiedEmail = ({ emails }: User): boolean => !emails?.[0]?.verified;
