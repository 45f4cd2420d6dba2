import { inject, Injectable, Injector, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { safeSessionStorage } from './browser-storage';
import { PlatformConnection } from './platform-connection';

const LATEST = 'new-build-loaded';
/** The page reloads at most once in this time, in milliseconds. This prevents endless reloads. */
const PAUSE = 60_000;
const SERVER_CHECK_TIMEOUT_MS = 5000;
/** Milliseconds after `beforeunload` in which failed requests were probably cancelled by the browser. */
const STOPPED_WITHIN = 3000;

/** Reloads the page when a part of the client is missing on the server, usually after an update of the client. */
@Injectable({ providedIn: 'root' })
export class PageReloader {
  private readonly injector = inject(Injector);
  private readonly status = inject(PlatformConnection).status;
  private leftAt = -Infinity;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
  }

  /** Reloads the page, or opens `address`. Resolves with false if the current page stays open. */
  async reload(address?: string, isWanted = () => true): Promise<boolean> {
    // The user is leaving: Firefox has cancelled the requests, and a reload would interrupt the next page.
    if (performance.now() - this.leftAt < STOPPED_WITHIN) return true;
    const isRecent = Date.now() - Number(safeSessionStorage.get(LATEST)) < PAUSE;
    if (isRecent || !(await this.serverResponds()) || !isWanted()) return false;
    // Without storage, the next page would reload again, and so on.
    if (!safeSessionStorage.set(LATEST, String(Date.now()))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }

  /** Resolves with true if the server responds. The connection may not have noticed yet that the network is gone. */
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
