import { inject, Injector } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { retryUntilAnswered } from '@app/data/connection-errors';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import type { UserRole } from '@model/records/user';

/** Redirects from the URL of an earlier question to a later question of the same conversation. */
export const latestQuestionGuard: CanActivateFn = async ({ params, queryParams }) => {
  const router = inject(Router);
  const { questionId } = params;
  const connection = inject(PlatformConnection);
  const knownRole = roleLookup();
  const ask = <T>(call: () => Promise<T>) => (router.navigated ? retryUntilAnswered(call) : call());
  const isPaid = (id: string) => ask(() => connection.call('isQuestionPaid', id));
  const doctorMayView = (id: string) =>
    ask(() => connection.call('currentDoctorCanViewConversation', id)).catch(() => false);
  try {
    const latestId = await ask(() => connection.call('latestQuestionId', questionId));
    if (latestId === questionId) return true;
    // The server may not find the latest question if a follow-up was deleted.
    if (!latestId) return (await isPaid(questionId)) || router.parseUrl('/not-found');
    const role = await knownRole();
    // Visitors log in first. Then this guard runs again.
    if (role === 'visitor') return true;
    // Doctors can't open a follow-up that is for a colleague or isn't paid yet.
    if (role === 'doctor' && !((await doctorMayView(latestId)) && (await isPaid(latestId)))) return true;
    // Keep the query parameters, which may contain a login token.
    return Object.assign(router.parseUrl(`/conversations/${latestId}`), { queryParams });
  } catch {
    // After an error, stay on the current screen, or open the requested page if no screen is open yet.
    return !router.navigated;
  }
};

/** Creates the function that resolves with the user's role once it is known. */
function roleLookup(): () => Promise<UserRole | 'visitor'> {
  const accounts = inject(Accounts);
  const injector = inject(Injector);
  return () =>
    new Promise((resolve) =>
      onFirstValue(() => (accounts.userId() ? accounts.role() : 'visitor'), resolve, injector),
    );
}
