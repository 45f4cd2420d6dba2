/*
 * Connects the client to the Cordova phone app: push notifications with the app badge, network
 * events, and an in-app browser for links that leave the app. Services are injected before the
 * promise and event callbacks are set up, because `inject` fails once the injection context has
 * ended.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { cordovaReady } from '@app/data/cordova';
import { HelpersService } from '@app/services/helpers.service';
import { absoluteUrl, publicSettings } from '@model/deployment';

export function initPushNotifications(): void {
  const { user } = inject(Accounts);
  const helpers = inject(HelpersService);
  // Reads the user signal at each notification, so the badge gets the count known at that moment.
  const updateBadgeFromUser = () =>
    void helpers.updateAppBadge(user()?.notifications?.unAcknowledgedNotifications);

  void cordovaReady().then(() => {
    const push = window.plugins?.OneSignal;
    if (!push || !publicSettings.oneSignalPhoneAppId) return;
    push.setAppId(publicSettings.oneSignalPhoneAppId);
    push.promptForPushNotificationsWithUserResponse();
    push.setNotificationWillShowInForegroundHandler(updateBadgeFromUser);
    push.setNotificationOpenedHandler(updateBadgeFromUser);
  });
}

/** On Android, Cordova hides the browser's `online` and `offline` events from listeners. */
export function forwardNetworkEvents(): void {
  const { cordova } = window;
  if (cordova?.platformId !== 'android') return;
  window.ononline = window.onoffline = ({ type }) => cordova.fireWindowEvent(type);
}

/** Prevents external links and new windows from replacing the phone app. */
export function useInAppBrowser(): void {
  if (!window.cordova) return;
  const router = inject(Router);
  // The caller gets the app's own window at once, because the in-app browser opens only after
  // Cordova is ready.
  window.open = (address = '', target = '_blank', options) => {
    void cordovaReady().then(({ InAppBrowser }) => InAppBrowser.open(String(address), target, options));
    return window;
  };
  document.addEventListener('click', (event) => {
    const link = (event.target as Element).closest('a');
    // Without a link this is true as well, since `undefined` differs from the origin; the `!link`
    // check below covers that case. Links such as `mailto:` keep their default action.
    const leavesApp = link?.target === '_blank' || link?.origin !== location.origin;
    if (event.defaultPrevented || !link || !link.protocol.startsWith('http') || !leavesApp) return;
    event.preventDefault();
    // Video calls need the app's login and its permission to use the camera.
    if (link.href.startsWith(absoluteUrl('video-meeting/')))
      return void router.navigateByUrl(link.href.slice(absoluteUrl('').length));
    window.open(link.href, '_blank', 'location=yes');
  });
}
