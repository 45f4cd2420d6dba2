// The push service's script may register this file when it updates its service worker.
importScripts('https://cdn.onesignal.com/sdks/OneSignalSDKWorker.js');
