import { computed, DestroyRef, effect, inject, Signal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { runtimeConfiguration } from '@model/deployment';
import { MINUTE } from '@model/tables/durations';
import { interval, share } from 'rxjs';

/** Smaller differences are ignored, because network delays can cause them. */
const TOLERANCE = 3000;
/** How far the server's clock is ahead of the device's clock, in milliseconds. */
const lead = signal(0, { equal: (a, b) => Math.abs(a - b) <= TOLERANCE });

const MAX_RETRIES = 6;
const RETRY_DELAY_MS = 10_000;
let retryTimer: ReturnType<typeof setTimeout> | undefined;

const beats = {
  second: interval(1000).pipe(share()),
  minute: interval(60_000).pipe(share()),
};

/** Returns an estimate of the server's time. */
export const currentTime = (): Date => new Date(Date.now() + lead());

export const isDeviceClockWrong = computed(() => Math.abs(lead()) >= 5 * MINUTE);

const renewals = signal(0);
/** Immediately updates all signals that read `liveTime`. */
export const renewTime = (): void => renewals.update((count) => count + 1);

/** Creates a function that returns the current time. Computed signals that call it update every minute or second. */
export function liveTime(step: keyof typeof beats = 'minute'): () => Date {
  const beat = toSignal(beats[step]);
  return () => {
    beat();
    renewals();
    return currentTime();
  };
}

/** Sets the clock after each reconnect, and when the page becomes visible again. */
export function followPlatformClock(session: Signal<string | undefined>): void {
  effect(() => {
    if (session()) void setClock();
  });
  const setAgain = () => {
    if (document.visibilityState === 'visible') void setClock();
  };
  document.addEventListener('visibilitychange', setAgain);
  inject(DestroyRef).onDestroy(() => document.removeEventListener('visibilitychange', setAgain));
}

async function setClock(retriesLeft = MAX_RETRIES): Promise<void> {
  const asked = Date.now();
  const address = runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL;
  const answer = await fetch(address, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined);
  const told = Date.parse(answer?.headers.get('date') ?? '');
  clearTimeout(retryTimer);
  if (Number.isNaN(told)) {
    if (retriesLeft) retryTimer = setTimeout(() => void setClock(retriesLeft - 1), RETRY_DELAY_MS);
    return;
  }
  // The response header has no fractions of a second: assume half a second.
  lead.set(told + 500 - (asked + Date.now()) / 2);
  // The user may correct the device's clock while the page stays visible.
  if (isDeviceClockWrong()) retryTimer = setTimeout(() => void setClock(), RETRY_DELAY_MS);
}
