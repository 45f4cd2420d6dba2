import { DestroyRef, effect, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { runtimeConfiguration } from '@model/deployment';
import { interval, share } from 'rxjs';
import { PlatformConnection } from './platform-connection';

/** How far the platform's clock is ahead of the device's, in milliseconds. */
const lead = signal(0);
/** A smaller difference comes from the answer's way here. */
const TOLERANCE = 3000;

const beats = {
  /** For countdowns, and for what begins on time. */
  second: interval(1000).pipe(share()),
  minute: interval(60_000).pipe(share()),
};

/** The time by the platform's clock, since the device's own may be wrong. Whatever begins or ends is measured by it. */
export const currentTime = (): Date => new Date(Date.now() + lead());

const renewals = signal(0);
/** Those who follow the time read it anew at once, not with its next step. */
export const renewTime = (): void => renewals.update((count) => count + 1);

/**
 * The same, moving on for as long as the calling component lives. A computed signal that reads it is worked out anew with
 * each step; what comes in between is measured by the time of that moment, not by that of the last step.
 */
export function liveTime(step: keyof typeof beats = 'minute'): () => Date {
  const beat = toSignal(beats[step]);
  return () => {
    beat();
    renewals();
    return currentTime();
  };
}

/** Sets the clock with each new connection, and when the reader comes back: the device's may have been put right. */
export function followPlatformClock(): void {
  const connection = inject(PlatformConnection);
  effect(() => {
    if (connection.session()) void setClock();
  });
  const setAgain = () => {
    if (document.visibilityState === 'visible') void setClock();
  };
  document.addEventListener('visibilitychange', setAgain);
  inject(DestroyRef).onDestroy(() => document.removeEventListener('visibilitychange', setAgain));
}

async function setClock(): Promise<void> {
  const asked = Date.now();
  const address = runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL;
  const answer = await fetch(address, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined);
  const told = Date.parse(answer?.headers.get('date') ?? '');
  if (Number.isNaN(told)) return;
  // It is told in whole seconds.
  const difference = told + 500 - (asked + Date.now()) / 2;
  lead.set(Math.abs(difference) > TOLERANCE ? difference : 0);
}
