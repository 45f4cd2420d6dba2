import { effect, inject, Injector, runInInjectionContext, untracked } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { followLoginLink } from './login-link';
import { tokenLoginGuard } from './token-login.guard';

/** The page is for signed-in users, whatever their role. Others sign in first, and come back. */
export const authGuard: CanActivateFn = (route, state) => {
  const router = inject(Router);
  const login = Object.assign(router.parseUrl('/login'), { queryParams: { redirect: state.url.slice(1) } });
  if (followLoginLink(route, state, () => void router.navigateByUrl(login))) return true;
  return inject(Accounts).userId() ? true : login;
};

const loginGuardOf = ({ routeConfig }: ActivatedRouteSnapshot): CanActivateFn | undefined =>
  [authGuard, tokenLoginGuard].find((guard) => routeConfig?.canActivate?.includes(guard));

const guardedRoute = (route: ActivatedRouteSnapshot): ActivatedRouteSnapshot | undefined =>
  loginGuardOf(route) ? route : route.children.map(guardedRoute).find((child) => child);

/** A login may be lost after its page has opened: then the guard is asked again. */
export function guardOpenPage(): void {
  const accounts = inject(Accounts);
  const router = inject(Router);
  const injector = inject(Injector);
  effect(() => {
    // A navigation under way ends first, wherever it leads.
    if (!accounts.isLoginLost() || router.currentNavigation()) return;
    untracked(() => {
      accounts.isLoginLost.set(false);
      const { snapshot } = router.routerState;
      const route = guardedRoute(snapshot.root);
      const answer = route && runInInjectionContext(injector, () => loginGuardOf(route)!(route, snapshot));
      if (answer instanceof UrlTree) void router.navigateByUrl(answer);
    });
  });
}
