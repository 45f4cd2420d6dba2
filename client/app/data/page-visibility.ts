import { signal } from '@angular/core';

const isSeen = signal(!document.hidden);
const timesSeenAgain = signal(0);
document.addEventListener('visibilitychange', () => {
  isSeen.set(!document.hidden);
  if (!document.hidden) timesSeenAgain.update((times) => times + 1);
});

/** False in a background tab or on a locked phone. */
export const isPageVisible = isSeen.asReadonly();

/** Changes each time the page becomes visible again, when loaded values may be outdated. */
export const pageReturns = timesSeenAgain.asReadonly();
