import { computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { CanActivateFn, Router, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Toasts } from '@app/kit/toast/toasts';
import { whenRefused } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import { first, map } from 'rxjs';

/** The page is for administrators. Anybody else is signed out before any of its code is on its way. */
export const adminGuard: CanActivateFn = (_route, { url }) => {
  const accounts = inject(Accounts);
  const router = inject(Router);
  if (accounts.isImpersonating()) return backToOwnLogin(accounts, url, router);
  const login = router.parseUrl('/login');
  // After a login that was lost, `authGuard` is asked again.
  const isAdmin = computed(() => accounts.isLoginLost() || (accounts.role() && accounts.role() === 'admin'));
  return toObservable(isAdmin).pipe(
    first((answer) => answer !== undefined),
    map((answer) => {
      if (answer) return true;
      accounts.logout();
      return login;
    }),
  );
};

/** Whoever acts as somebody else comes back as the administrator they are, to a page that begins anew. */
function backToOwnLogin(accounts: Accounts, url: string, router: Router): Promise<boolean | UrlTree> {
  const toasts = inject(Toasts);
  const tellRefusal = whenRefused(() => toasts.error('Impersonarea nu a putut fi oprită', 'Eroare'));
  return accounts.stopImpersonating().then(
    () => {
      toasts.success('Impersonarea a fost oprită cu succes', 'Impersonare oprită', { afterReload: true });
      location.replace(url);
      return new Promise<never>(() => undefined);
    },
    (error: PlatformError) => {
      tellRefusal(error);
      return !router.navigated && router.parseUrl('/profile');
    },
  );
}
