import { loadScript } from '@app/services/load-script';
import type { CallClient } from '@app/services/page-globals';
import { VIDEO_CALL_CLIENT_URL } from '@model/deployment';

/** The video-call provider's client, whose script comes with the first call. */
export async function loadCallClient(): Promise<CallClient> {
  if (!window.Daily) await loadScript(VIDEO_CALL_CLIENT_URL);
  return window.Daily!;
}
