import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, RouterStateSnapshot } from '@angular/router';
import { Accounts } from '@app/data/accounts';

const RELOAD_DELAY = 100;

/** A token signs in once, while a redirect on the way has the guards asked again. */
const tokensUnderWay = new Set<string>();

/**
 * Whether the address is a one-time login link. If it is, its user gets signed in while the page opens, and
 * the page starts anew once they are.
 */
export function followLoginLink(
  { queryParams }: ActivatedRouteSnapshot,
  { url }: RouterStateSnapshot,
  refused: () => void = () => undefined,
): boolean {
  const accounts = inject(Accounts);
  const { token, uid } = queryParams;
  if (!token || !uid) return false;
  if (accounts.userId() === uid || tokensUnderWay.has(token)) return true;
  tokensUnderWay.add(token);
  accounts
    .loginWithToken({ id: uid }, token)
    .then(() => setTimeout(() => location.replace(url), RELOAD_DELAY), refused)
    .finally(() => tokensUnderWay.delete(token));
  return true;
}
