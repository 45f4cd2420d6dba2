import { signal } from '@angular/core';

const isSeen = signal(!document.hidden);
const timesSeenAgain = signal(0);
document.addEventListener('visibilitychange', () => {
  isSeen.set(!document.hidden);
  if (!document.hidden) timesSeenAgain.update((times) => times + 1);
});

/**
 * Whether people can see this page: it isn't behind another tab, nor on a phone in a pocket. What follows from looking
 * (somebody is here, something is read) waits for it.
 */
export const isPageVisible = isSeen.asReadonly();

/** Changes each time that somebody comes back to this page: `methodResource` asks anew with it for what grows old. */
export const pageReturns = timesSeenAgain.asReadonly();
