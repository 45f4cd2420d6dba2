import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { retryUntilAnswered } from '@app/data/connection-errors';

/** Leads every question of a thread to the newest one. */
export const latestQuestionGuard: CanActivateFn = async ({ params, queryParams }) => {
  const router = inject(Router);
  const { questionId } = params;
  const connection = inject(PlatformConnection);
  const ask = () => connection.call('latestQuestionId', questionId);
  try {
    const latestId = await (router.navigated ? retryUntilAnswered(ask) : ask());
    if (latestId === questionId) return true;
    if (!latestId) return router.parseUrl('/not-found');
    // The query may hold a login link.
    return Object.assign(router.parseUrl(`/conversations/${latestId}`), { queryParams });
  } catch {
    // Refused, the user stays where they are; on a page that only starts there is nowhere to stay.
    return !router.navigated;
  }
};
