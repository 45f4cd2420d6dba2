// Keep this file: the push service's script may register it as a service worker.
importScripts('https://cdn.onesignal.com/sdks/OneSignalSDKWorker.js');
