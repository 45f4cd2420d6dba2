import { inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { HelpersService } from '@app/services/helpers.service';
import { publicSettings } from '@model/deployment';

/** The bridge fires this event for late listeners too. In a browser it never comes. */
const whenPhoneIsReady = (listener: () => void) => document.addEventListener('deviceready', listener);

/** A notification brings the badge on the app's icon up to date. */
export function initPushNotifications(): void {
  const { user } = inject(Accounts);
  const helpers = inject(HelpersService);
  const updateBadgeFromUser = () =>
    helpers.updateAppBadge(user()?.notifications?.unAcknowledgedNotifications);

  whenPhoneIsReady(() => {
    const push = window.plugins?.OneSignal;
    if (!push || !publicSettings.oneSignalPhoneAppId) return;
    push.setAppId(publicSettings.oneSignalPhoneAppId);
    push.setNotificationWillShowInForegroundHandler(updateBadgeFromUser);
    push.setNotificationOpenedHandler(updateBadgeFromUser);
  });
}

/** On the phone, what opens in a new window must not take the place of the app. */
export function useInAppBrowser(): void {
  whenPhoneIsReady(() => (window.open = window.cordova!.InAppBrowser.open));
}
