import { inject, Injectable, untracked } from '@angular/core';
import { inTab } from './kept';
import { PlatformConnection } from './platform-connection';

const LATEST = 'new-build-loaded';
/** A page that was loaded anew for what it lacks, and lacks it still, is not loaded again and again. */
const PAUSE = 60_000;

/** A page keeps running while the server gets newer builds of the client, and then lacks what it would load later. */
@Injectable({ providedIn: 'root' })
export class NewBuild {
  private readonly status = inject(PlatformConnection).status;

  /**
   * Loads the page anew, or the one at that address, for a part of the client that can't be had. The answer is false
   * where that wouldn't help.
   */
  load(address?: string): boolean {
    const isRecent = Date.now() - Number(inTab.get(LATEST)) < PAUSE;
    // The line may not have noticed yet that the network is gone.
    const isThere = untracked(this.status) === 'connected' && navigator.onLine;
    if (!isThere || isRecent) return false;
    // Where that can't be remembered, the next page would do the same, and so on.
    if (!inTab.set(LATEST, String(Date.now()))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }
}
