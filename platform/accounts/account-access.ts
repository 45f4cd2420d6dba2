import type { User } from '../../model/records/user';
import type { Backend } from '../backend';
import { RequestContext, isAdmin } from '../ddp/handlers';
import type { TokenPurpose } from './credentials';

/** Whom a token lets in. Administrators act in somebody's place for as long as they are administrators. */
export function userOfToken(
  { credentials, users }: Backend,
  token: unknown,
  purpose: TokenPurpose,
): User | undefined {
  const [userId, ...visitors] = credentials.ownersOf(token, purpose);
  const mayStay = visitors.every((id) => id === userId || isAdmin({ user: users.get(id) }));
  return mayStay ? users.get(userId) : undefined;
}

/** Ends every way into the account that there has been: passwords, social logins, open connections. */
export function revokeAccess(
  { credentials, socialLogins, disconnectOthers }: RequestContext,
  userId: string,
): void {
  credentials.forget(userId);
  socialLogins.unlink(userId);
  disconnectOthers(userId);
}

/** Nobody has shown so far that the account and its address are the same person's. */
export const hasUnverifiedEmail = ({ emails }: User): boolean => !emails?.[0]?.verified;
