import { publicSettings } from '@model/deployment';

/** Web push has an account for each host of the platform, and none for the phone app. */
export const webPushAccount = () =>
  window.cordova ? undefined : publicSettings.oneSignalWeb?.[location.hostname];

/** Resolves with whether this browser now runs the site's worker. The phone app never does. */
export async function registerServiceWorker(): Promise<boolean> {
  if (window.cordova || !navigator.serviceWorker) return false;
  const account = webPushAccount();
  // The same address as the push service's page script uses, or the two would replace each other's worker.
  const query = account ? `?appId=${account.appId}` : '';
  return navigator.serviceWorker.register(`/OneSignalSDKWorker.js${query}`).then(
    () => true,
    () => false,
  );
}
