import { effect, inject, Injector, runInInjectionContext, untracked } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import type { FlowOutlet } from '@app/services/flow-outlets';
import { followLoginLink } from './login-link';
import { tokenLoginGuard } from './token-login.guard';

/** The page is for signed-in users, whatever their role. Others sign in first, and come back. */
export const authGuard: CanActivateFn = (route, state) => {
  const router = inject(Router);
  const login = Object.assign(router.parseUrl('/login'), { queryParams: { redirect: state.url.slice(1) } });
  if (followLoginLink(route, state, () => void router.navigateByUrl(login))) return true;
  return inject(Accounts).userId() ? true : login;
};

/** Over a page that everybody may read, a patient who is signed in may be writing to a doctor. */
const FLOWS: readonly string[] = ['modal', 'videoConsultation'] satisfies FlowOutlet[];

const loginGuardsOf = ({ children, outlet, routeConfig }: ActivatedRouteSnapshot): CanActivateFn[] => [
  ...(FLOWS.includes(outlet) ? [authGuard] : []),
  ...[authGuard, tokenLoginGuard].filter((guard) => routeConfig?.canActivate?.includes(guard)),
  ...children.flatMap(loginGuardsOf),
];

export const needsLogin = ({ root }: RouterStateSnapshot): boolean => loginGuardsOf(root).includes(authGuard);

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
      const guard = needsLogin(snapshot) ? authGuard : loginGuardsOf(snapshot.root)[0];
      const answer = runInInjectionContext(injector, () => guard?.(snapshot.root, snapshot));
      // The login leads back here, and the way back from here on to the page before.
      if (answer instanceof UrlTree) void router.navigateByUrl(answer, { replaceUrl: true });
    });
  });
}
