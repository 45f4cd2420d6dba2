import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, Router, RouterStateSnapshot } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { isRefused } from '@app/data/connection-errors';
import { onFirstValue } from '@app/data/on-first-value';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

const RELOAD_DELAY = 100;

/** A token signs in once, while a redirect on the way has the guards asked again. */
const tokensUnderWay = new Set<string>();

/**
 * Returns true if the URL is a one-time login link, and signs its user in while the page opens. Then the page reloads.
 * The token leaves the URL and the history, where outside services could read it.
 */
export function followLoginLink(
  { queryParams }: ActivatedRouteSnapshot,
  { url }: RouterStateSnapshot,
  refused: () => void = () => undefined,
): boolean {
  const accounts = inject(Accounts);
  const router = inject(Router);
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const { token, uid, ...others } = queryParams;
  if (!token || !uid) return false;
  if (accounts.userId() === uid) {
    const queryParams = { token: null, uid: null };
    // Until the server accepts the stored login, the link may still be needed.
    onFirstValue(
      () => accounts.user() && !router.currentNavigation(),
      () => router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true }),
    );
    return true;
  }
  if (tokensUnderWay.has(token)) return true;
  tokensUnderWay.add(token);
  const page = Object.assign(router.parseUrl(url), { queryParams: others });
  accounts
    .loginWithToken({ id: uid }, token)
    .then(
      () => setTimeout(() => location.replace(String(page)), RELOAD_DELAY),
      (error: unknown) => {
        if (isRefused(error)) toasts.warning(translate.instant('Linkul nu mai este valabil'));
        refused();
      },
    )
    .finally(() => tokensUnderWay.delete(token));
  return true;
}
