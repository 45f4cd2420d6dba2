import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, Router, RouterStateSnapshot } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { isPermanentlyRefused } from '@app/data/connection-errors';
import { onFirstValue } from '@app/data/on-first-value';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

const RELOAD_DELAY = 100;

/** Tokens of running logins, so that no token is sent twice when a redirect runs the guards again. */
const tokensUnderWay = new Set<string>();

/** Returns true if the URL is a login link, and tries to sign its user in. */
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
    // The stored login may have expired, so keep the URL's token until the user's record has loaded.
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
      async (error: unknown) => {
        refused();
        // In a new browser, the texts of the link's language may still be loading.
        await translate.loadAll();
        const text = isPermanentlyRefused(error)
          ? 'Linkul nu mai este valabil'
          : 'Autentificarea a fost întreruptă. Încearcă din nou.';
        toasts.warning(translate.instant(text));
      },
    )
    .finally(() => tokensUnderWay.delete(token));
  return true;
}
