import { loadScript } from '@app/services/load-script';
import type { CallClient } from '@app/services/page-globals';
import { VIDEO_CALL_CLIENT_URL } from '@model/deployment';

let tries = 0;

/** The video-call provider's client, whose script comes with the first call. */
export async function loadCallClient(): Promise<CallClient> {
  if (!window.Daily) {
    const address = new URL(VIDEO_CALL_CLIENT_URL, location.href);
    // Under the same address a browser would go on waiting for the request that hangs.
    if (tries++) address.searchParams.set('try', `${tries}`);
    await loadScript(address.href);
  }
  return window.Daily!;
}
