import { computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { CanActivateFn, Router, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Toasts } from '@app/kit/toast/toasts';
import { whenRefused } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import { first, map } from 'rxjs';

/**
 * Opens the page for administrators, and ends any impersonation. Other users are logged out, or sent to their profile if
 * they come from the login page.
 */
export const adminGuard: CanActivateFn = (_route, { url }) => {
  const accounts = inject(Accounts);
  const router = inject(Router);
  if (accounts.isImpersonating()) return backToOwnLogin(accounts, url, router);
  const login = router.parseUrl('/login');
  // Don't log out users whose login was lost, because `guardOpenPage` redirects them to the login.
  const isAdmin = computed(() => accounts.isLoginLost() || (accounts.role() && accounts.role() === 'admin'));
  return toObservable(isAdmin).pipe(
    first((answer) => answer !== undefined),
    map((answer) => {
      if (answer) return true;
      // After an administrator's logout, the login page leads back here, even if somebody else logs in.
      if (router.url.startsWith('/login')) return router.parseUrl('/profile');
      accounts.logout();
      return login;
    }),
  );
};

function backToOwnLogin(accounts: Accounts, url: string, router: Router): Promise<boolean | UrlTree> {
  const toasts = inject(Toasts);
  const showError = whenRefused(() => toasts.error('Impersonarea nu a putut fi oprită', 'Eroare'));
  return accounts.stopImpersonating().then(
    () => {
      toasts.success('Impersonarea a fost oprită cu succes', 'Impersonare oprită', { afterReload: true });
      location.replace(url);
      return new Promise<never>(() => undefined);
    },
    (error: PlatformError) => {
      showError(error);
      return !router.navigated && router.parseUrl('/profile');
    },
  );
}
