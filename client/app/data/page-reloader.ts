import { inject, Injectable, Injector, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { safeSessionStorage } from './browser-storage';
import { PlatformConnection } from './platform-connection';

const LATEST = 'new-build-loaded';
/** A page that was loaded anew for what it lacks, and lacks it still, is not loaded again and again. */
const PAUSE = 60_000;
/** How long the server may take to show that it is there, in milliseconds. */
const SERVER_CHECK_TIMEOUT_MS = 5000;
/** What fails so soon after the user has left for another page was stopped by the browser. */
const STOPPED_WITHIN = 3000;

/** A page keeps running while the server gets newer builds of the client, and then lacks what it would load later. */
@Injectable({ providedIn: 'root' })
export class PageReloader {
  private readonly injector = inject(Injector);
  private readonly status = inject(PlatformConnection).status;
  private leftAt = -Infinity;

  constructor() {
    addEventListener('beforeunload', () => (this.leftAt = performance.now()));
  }

  /**
   * Loads the page anew, or the one at that address, for a part of the client that can't be had. The answer is false
   * where that wouldn't help.
   */
  async reload(address?: string, isWanted = () => true): Promise<boolean> {
    // Firefox stops what is loading at once, though the other page may take its time. That page is not to be called off.
    if (performance.now() - this.leftAt < STOPPED_WITHIN) return true;
    const isRecent = Date.now() - Number(safeSessionStorage.get(LATEST)) < PAUSE;
    if (isRecent || !(await this.isThere()) || !isWanted()) return false;
    // Where that can't be remembered, the next page would do the same, and so on.
    if (!safeSessionStorage.set(LATEST, String(Date.now()))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }

  /** Without a server a new page would be none at all. The line may not have noticed yet that the network is gone. */
  async isThere(): Promise<boolean> {
    if (untracked(this.status) === 'connecting') await this.lineIsSettled();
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

  /** A logout renews the line. */
  private lineIsSettled(): Promise<unknown> {
    // What asks may follow signals of its own.
    const status = untracked(() => toObservable(this.status, { injector: this.injector }));
    return firstValueFrom(status.pipe(filter((now) => now !== 'connecting')));
  }
}
