import { effect, inject, Injector, runInInjectionContext, untracked } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import type { FlowOutlet } from '@app/services/flow-outlets';
import { followLoginLink } from './login-link';
import { tokenLoginGuard } from './token-login.guard';

/** Opens the page for signed-in users and for login links. Other visitors must log in first. */
export const authGuard: CanActivateFn = (route, state) => {
  const router = inject(Router);
  const login = Object.assign(router.parseUrl('/login'), { queryParams: { redirect: state.url.slice(1) } });
  if (followLoginLink(route, state, () => void router.navigateByUrl(login))) return true;
  return inject(Accounts).userId() ? true : login;
};

/** Router outlets whose screens may show a patient's text, and therefore close after a logout. */
const FLOWS: readonly string[] = ['modal', 'videoConsultation'] satisfies FlowOutlet[];

const loginGuardsOf = ({ children, outlet, routeConfig }: ActivatedRouteSnapshot): CanActivateFn[] => [
  ...(FLOWS.includes(outlet) ? [authGuard] : []),
  ...[authGuard, tokenLoginGuard].filter((guard) => routeConfig?.canActivate?.includes(guard)),
  ...children.flatMap(loginGuardsOf),
];

export const needsLogin = ({ root }: RouterStateSnapshot): boolean => loginGuardsOf(root).includes(authGuard);

/** Runs the guard of the open page again when the login is lost. */
export function guardOpenPage(): void {
  const accounts = inject(Accounts);
  const router = inject(Router);
  const injector = inject(Injector);
  effect(() => {
    if (!accounts.isLoginLost() || router.currentNavigation()) return;
    untracked(() => {
      accounts.isLoginLost.set(false);
      const { snapshot } = router.routerState;
      const guard = needsLogin(snapshot) ? authGuard : loginGuardsOf(snapshot.root)[0];
      const answer = runInInjectionContext(injector, () => guard?.(snapshot.root, snapshot));
      // Replace the URL, so that "back" doesn't lead to a page that needs a login.
      if (answer instanceof UrlTree) void router.navigateByUrl(answer, { replaceUrl: true });
    });
  });
}
