import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, RouterStateSnapshot } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { isRefused } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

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
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const { token, uid } = queryParams;
  if (!token || !uid) return false;
  if (accounts.userId() === uid || tokensUnderWay.has(token)) return true;
  tokensUnderWay.add(token);
  accounts
    .loginWithToken({ id: uid }, token)
    .then(
      () => setTimeout(() => location.replace(url), RELOAD_DELAY),
      (error: unknown) => {
        if (isRefused(error)) toasts.warning(translate.instant('Linkul nu mai este valabil'));
        refused();
      },
    )
    .finally(() => tokensUnderWay.delete(token));
  return true;
}
