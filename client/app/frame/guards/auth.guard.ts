import { effect, inject, Injector, runInInjectionContext, untracked } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import type { FlowOutlet } from '@app/services/flow-outlets';
import { followLoginLink } from './login-link';
import { tokenLoginGuard } from './token-login.guard';

/** Opens the page for signed-in users and login links. Others must log in first, and then return to the page. */
export const authGuard: CanActivateFn = (route, state) => {
  const router = inject(Router);
  const login = Object.assign(router.parseUrl('/login'), { queryParams: { redirect: state.url.slice(1) } });
  if (followLoginLink(route, state, () => void router.navigateByUrl(login))) return true;
  return inject(Accounts).userId() ? true : login;
};

/** These flows may show a patient's text, so a logout closes them like screens that need a login. */
const FLOWS: readonly string[] = ['modal', 'videoConsultation'] satisfies FlowOutlet[];

const loginGuardsOf = ({ children, outlet, routeConfig }: ActivatedRouteSnapshot): CanActivateFn[] => [
  ...(FLOWS.includes(outlet) ? [authGuard] : []),
  ...[authGuard, tokenLoginGuard].filter((guard) => routeConfig?.canActivate?.includes(guard)),
  ...children.flatMap(loginGuardsOf),
];

export const needsLogin = ({ root }: RouterStateSnapshot): boolean => loginGuardsOf(root).includes(authGuard);

/** Runs the open page's guard again when the login is lost. */
export function guardOpenPage(): void {
  const accounts = inject(Accounts);
  const router = inject(Router);
  const injector = inject(Injector);
  effect(() => {
    // Wait until the current navigation has ended.
    if (!accounts.isLoginLost() || router.currentNavigation()) return;
    untracked(() => {
      accounts.isLoginLost.set(false);
      const { snapshot } = router.routerState;
      const guard = needsLogin(snapshot) ? authGuard : loginGuardsOf(snapshot.root)[0];
      const answer = runInInjectionContext(injector, () => guard?.(snapshot.root, snapshot));
      // `replaceUrl`: after the login, "back" mustn't lead to the login page.
      if (answer instanceof UrlTree) void router.navigateByUrl(answer, { replaceUrl: true });
    });
  });
}
