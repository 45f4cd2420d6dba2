import { inject, Injectable, untracked } from '@angular/core';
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
    const isRecent = Date.now() - Number(sessionStorage.getItem(LATEST)) < PAUSE;
    if (untracked(this.status) !== 'connected' || isRecent) return false;
    sessionStorage.setItem(LATEST, String(Date.now()));
    if (address) location.assign(address);
    else location.reload();
    return true;
  }
}
