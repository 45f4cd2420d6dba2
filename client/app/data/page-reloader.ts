import { inject, Injectable, Injector, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { safeSessionStorage } from './browser-storage';
import { PlatformConnection } from './platform-connection';

const LATEST = 'new-build-loaded';
/** The minimum time between two reloads, in milliseconds, to prevent endless reloads. */
const PAUSE = 60_000;
const SERVER_CHECK_TIMEOUT_MS = 5000;
/** Requests that fail within this time after `beforeunload` were probably cancelled by the browser. */
const STOPPED_WITHIN = 3000;

/** Reloads the page if the server responds but a part of the client can't be loaded, usually after a new build. */
@Injectable({ providedIn: 'root' })
export class PageReloader {
  private readonly injector = inject(Injector);
  private readonly status = inject(PlatformConnection).status;
  private leftAt = -Infinity;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
  }

  async reload(address?: string, isWanted = () => true): Promise<boolean> {
    // When the user leaves the page, the browser cancels its requests, so a failed request needs no reload.
    if (performance.now() - this.leftAt < STOPPED_WITHIN) return true;
    const isRecent = Date.now() - Number(safeSessionStorage.get(LATEST)) < PAUSE;
    if (isRecent || !(await this.serverResponds()) || !isWanted()) return false;
    if (!safeSessionStorage.set(LATEST, String(Date.now()))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }

  async serverResponds(): Promise<boolean> {
    if (untracked(this.status) === 'connecting') await this.connectionAttempt();
    if (untracked(this.status) !== 'connected' || !navigator.onLine) return false;
    const sign = fetch(document.baseURI, {
      method: 'HEAD',
      cache: 'no-store',
      signal: AbortSignal.timeout(SERVER_CHECK_TIMEOUT_MS),
    });
    return sign.then(
      () => true,
      () => false,
    );
  }

  private connectionAttempt(): Promise<unknown> {
    // `untracked`, because the caller may be an effect.
    const status = untracked(() => toObservable(this.status, { injector: this.injector }));
    return firstValueFrom(status.pipe(filter((now) => now !== 'connecting')));
  }
}
