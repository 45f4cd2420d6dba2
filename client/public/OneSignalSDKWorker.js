// The site's service worker: caches the client's files and receives push messages.
importScripts('/sw.js');

// If push messages are enabled, the URL of this worker contains the id of the push account.
if (new URL(self.location.href).searchParams.has('appId')) {
  try {
    importScripts('https://cdn.onesignal.com/sdks/OneSignalSDKWorker.js');
  } catch (error) {
    console.warn('Web push is off: its script could not be loaded', error);
  }
}
