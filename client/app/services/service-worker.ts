import { publicSettings } from '@model/deployment';

export const webPushAccount = () =>
  window.cordova ? undefined : publicSettings.oneSignalWeb?.[location.hostname];

/** Resolves with false if the registration fails, or isn't possible, as in the phone app. */
export async function registerServiceWorker(): Promise<boolean> {
  if (window.cordova || !navigator.serviceWorker) return false;
  const account = webPushAccount();
  // Use the same URL as the push service, because workers with different URLs would replace each other.
  const query = account ? `?appId=${account.appId}` : '';
  return navigator.serviceWorker.register(`/OneSignalSDKWorker.js${query}`).then(
    () => true,
    () => false,
  );
}
