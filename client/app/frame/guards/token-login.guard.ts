import { CanActivateFn } from '@angular/router';
import { followLoginLink } from './login-link';

/** The page is open to everyone; a login link signs its user in on the way. */
export const tokenLoginGuard: CanActivateFn = (route, state) => {
  followLoginLink(route, state);
  return true;
};
