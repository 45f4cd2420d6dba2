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

/** Reloads the page when the server no longer has a part of the client, usually because of a new build. */
@Injectable({ providedIn: 'root' })
export class PageReloader {
  private readonly injector = inject(Injector);
  private readonly status = inject(PlatformConnection).status;
  private leftAt = -Infinity;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
  }

  /** Reloads the page, or opens `address`. Resolves with false if the user stays on the current page. */
  async reload(address?: string, isWanted = () => true): Promise<boolean> {
    // Don't reload while the user is leaving: the browser has cancelled the requests, and the next page will load.
    if (performance.now() - this.leftAt < STOPPED_WITHIN) return true;
    const isRecent = Date.now() - Number(safeSessionStorage.get(LATEST)) < PAUSE;
    if (isRecent || !(await this.serverResponds()) || !isWanted()) return false;
    // Without this entry in the session storage, the page could reload endlessly.
    if (!safeSessionStorage.set(LATEST, String(Date.now()))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }

  /** Checks the server with a request, because the connection may be dead without notice. */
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

  /** Resolves when the connection attempt has succeeded or failed. */
  private connectionAttempt(): Promise<unknown> {
    // `untracked`, because the caller may be an effect.
    const status = untracked(() => toObservable(this.status, { injector: this.injector }));
    return firstValueFrom(status.pipe(filter((now) => now !== 'connecting')));
  }
}
