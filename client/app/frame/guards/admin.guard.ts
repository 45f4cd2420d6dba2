import { computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { CanActivateFn, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { first, map } from 'rxjs';

/** The page is for administrators. Anybody else is signed out before any of its code is on its way. */
export const adminGuard: CanActivateFn = () => {
  const accounts = inject(Accounts);
  const login = inject(Router).parseUrl('/login');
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
