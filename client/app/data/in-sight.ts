import { signal } from '@angular/core';

const isSeen = signal(!document.hidden);
document.addEventListener('visibilitychange', () => isSeen.set(!document.hidden));

/**
 * Whether people can see this page: it isn't behind another tab, nor on a phone in a pocket. What follows from looking
 * (somebody is here, something is read) waits for it.
 */
export const isInSight = isSeen.asReadonly();
