// The push service's page script may register this worker when it renews its own.
importScripts('https://cdn.onesignal.com/sdks/OneSignalSDKWorker.js');
