import { loadScript } from '@app/services/load-script';
import { VIDEO_CALL_CLIENT_URL } from '@model/deployment';

const TIMEOUT_MS = 15_000;

let tries = 0;
let reportLoaded: () => void;
/** Resolves when the video provider's library has loaded, even if `loadCallClient` didn't wait for it. */
export const callClientLoaded = new Promise<void>((resolve) => (reportLoaded = resolve));

/** Resolves with true once the video provider's library is usable, and with false after a timeout. */
export async function loadCallClient(): Promise<boolean> {
  if (!window.Daily) {
    const address = new URL(VIDEO_CALL_CLIENT_URL, location.href);
    // Retry with a new URL, because the browser could reuse the previous request, which may hang.
    if (tries++) address.searchParams.set('try', `${tries}`);
    const request = loadScript(address.href).then(() => window.Daily && reportLoaded());
    const timeout = new Promise((resolve) => setTimeout(resolve, TIMEOUT_MS));
    await Promise.race([request, callClientLoaded, timeout]);
  }
  return !!window.Daily;
}
