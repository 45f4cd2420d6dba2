/*
 * Starts OneSignal's web push if there is an account for it, and ignores a script that fails to
 * load.
 */
import { loadScript } from '@app/services/load-script';
import type { WebPush } from '@app/services/page-globals';
import { webPushAccount } from '@app/services/service-worker';

export function initWebPush(): void {
  const account = webPushAccount();
  if (!account) return;
  const { appId, safariWebId } = account;
  window.OneSignal ??= [] as unknown as WebPush;
  // Queued until the script has loaded. The callback reads `window.OneSignal` again, because the
  // script replaces the array with the real object.
  window.OneSignal.push(() =>
    window.OneSignal!.init({ appId, safari_web_id: safariWebId, notifyButton: { enable: false } }),
  );
  loadScript('https://cdn.onesignal.com/sdks/OneSignalSDK.js').catch(() => undefined);
}
