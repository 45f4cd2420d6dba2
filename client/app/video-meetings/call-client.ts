import { loadScript } from '@app/services/load-script';
import type { CallClient } from '@app/services/page-globals';
import { VIDEO_CALL_CLIENT_URL } from '@model/deployment';

const TIMEOUT_MS = 15_000;

let tries = 0;
let reportLoaded: () => void;
/** Resolves when the video provider's library has loaded, even if `loadCallClient` didn't wait for it. */
export const callClientLoaded = new Promise<void>((resolve) => (reportLoaded = resolve));

/** Loads the video provider's library. Resolves with undefined if this takes too long. */
export async function loadCallClient(): Promise<CallClient | undefined> {
  if (!window.Daily) {
    const address = new URL(VIDEO_CALL_CLIENT_URL, location.href);
    // Retry with a new URL, because the browser could reuse the previous request, which may hang.
    if (tries++) address.searchParams.set('try', `${tries}`);
    const request = loadScript(address.href).then(() => window.Daily && reportLoaded());
    const timeout = new Promise((resolve) => setTimeout(resolve, TIMEOUT_MS));
    await Promise.race([request, callClientLoaded, timeout]);
  }
  return window.Daily;
}
