import { CanActivateFn } from '@angular/router';
import { followLoginLink } from './login-link';

/** Opens the page for everybody. If the URL is a login link, signs in the user of the link. */
export const tokenLoginGuard: CanActivateFn = (route, state) => {
  followLoginLink(route, state);
  return true;
};
