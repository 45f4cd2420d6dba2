import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { retryUntilAnswered } from '@app/data/connection-errors';

/** Redirects from the URL of an earlier question to a later question of the same conversation. */
export const latestQuestionGuard: CanActivateFn = async ({ params, queryParams }) => {
  const router = inject(Router);
  const { questionId } = params;
  const connection = inject(PlatformConnection);
  const ask = () => connection.call('latestQuestionId', questionId);
  try {
    const latestId = await (router.navigated ? retryUntilAnswered(ask) : ask());
    if (latestId === questionId) return true;
    if (!latestId) return router.parseUrl('/not-found');
    // Keep the query parameters, which may contain a login token.
    return Object.assign(router.parseUrl(`/conversations/${latestId}`), { queryParams });
  } catch {
    // After an error, stay on the current screen, or open the requested page if no screen is open yet.
    return !router.navigated;
  }
};
