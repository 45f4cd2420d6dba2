import type { Backend } from '../backend';
import { isAdmin } from '../ddp/handlers';

/** Administrators act as somebody else for as long as they are administrators. */
export function visitHasEnded({ credentials, users }: Backend, loginToken: string | undefined): boolean {
  const visitorId = credentials.visitorWith(loginToken);
  return visitorId !== undefined && !isAdmin({ user: users.get(visitorId) });
}
