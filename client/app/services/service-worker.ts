import { publicSettings } from '@model/deployment';

/** Returns the web push account of this host. The phone app has none. */
export const webPushAccount = () =>
  window.cordova ? undefined : publicSettings.oneSignalWeb?.[location.hostname];

/** Resolves with false if the registration fails, or isn't possible, as in the phone app. */
export async function registerServiceWorker(): Promise<boolean> {
  if (window.cordova || !navigator.serviceWorker) return false;
  const account = webPushAccount();
  // The push service registers its worker at this URL too. With different URLs, the workers would replace each other.
  const query = account ? `?appId=${account.appId}` : '';
  return navigator.serviceWorker.register(`/OneSignalSDKWorker.js${query}`).then(
    () => true,
    () => false,
  );
}
