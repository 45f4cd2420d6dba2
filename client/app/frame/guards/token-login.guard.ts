import { CanActivateFn } from '@angular/router';
import { followLoginLink } from './login-link';

/** Opens the page for everybody. If the URL is a login link, the link's user is signed in. */
export const tokenLoginGuard: CanActivateFn = (route, state) => {
  followLoginLink(route, state);
  return true;
};
