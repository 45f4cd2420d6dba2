import { loadScript } from '@app/services/load-script';
import type { CallClient } from '@app/services/page-globals';
import { VIDEO_CALL_CLIENT_URL } from '@model/deployment';

let tries = 0;

export async function loadCallClient(): Promise<CallClient> {
  if (!window.Daily) {
    const address = new URL(VIDEO_CALL_CLIENT_URL, location.href);
    // Retry with a new URL, because the browser could reuse the previous request, which may hang.
    if (tries++) address.searchParams.set('try', `${tries}`);
    await loadScript(address.href);
  }
  return window.Daily!;
}
