import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, Router, RouterStateSnapshot } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { isRefused } from '@app/data/connection-errors';
import { onFirstValue } from '@app/data/on-first-value';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

const RELOAD_DELAY = 100;

/** The tokens of running logins. Each token works only once, but redirects run the guards again. */
const tokensUnderWay = new Set<string>();

/**
 * Returns true if the URL is a one-time login link, and signs its user in. Then removes the token from the URL, where
 * external services could read it.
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
    // Keep the token until the server has accepted the stored login, which may have expired.
    onFirstValue(
      () => accounts.user() && !router.currentNavigation(),
      () =>
        router.navigate([], {
          queryParams,
          queryParamsHandling: 'merge',
          preserveFragment: true,
          replaceUrl: true,
        }),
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
