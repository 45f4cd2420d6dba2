import { signal } from '@angular/core';

const isSeen = signal(!document.hidden);
const timesSeenAgain = signal(0);
document.addEventListener('visibilitychange', () => {
  isSeen.set(!document.hidden);
  if (!document.hidden) timesSeenAgain.update((times) => times + 1);
});

export const isPageVisible = isSeen.asReadonly();

/** Changes each time the page becomes visible again. */
export const pageReturns = timesSeenAgain.asReadonly();
