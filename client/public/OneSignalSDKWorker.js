// The one worker that the site registers: it keeps the client's files and receives web push messages.
importScripts('/sw.js');

// Where web push is on, the worker is registered with the push account in its address.
if (new URL(self.location.href).searchParams.has('appId')) {
  try {
    importScripts('https://cdn.onesignal.com/sdks/OneSignalSDKWorker.js');
  } catch (error) {
    console.warn('Web push is off: its script could not be loaded', error);
  }
}
