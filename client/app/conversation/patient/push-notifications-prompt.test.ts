/*
 * Runs the notification prompt against a stubbed browser, first without and then with a push
 * account, and follows a click on its button through to the registration.
 */
import { TestBed } from '@angular/core/testing';
import { publicSettings } from '@model/deployment';
import { PushNotificationsPrompt } from './push-notifications-prompt';

it('users can subscribe to push notifications only if a push service is configured', async () => {
  const serviceWorker = { register: vi.fn(async () => undefined) };
  vi.stubGlobal('navigator', { serviceWorker });
  // `default` means that the user hasn't decided yet, so only the missing account can prevent the
  // first offer.
  vi.stubGlobal('Notification', { permission: 'default', requestPermission: async () => 'granted' });
  const fixture = TestBed.createComponent(PushNotificationsPrompt);
  fixture.detectChanges();
  const show = vi.spyOn(fixture.componentInstance.pushNotificationsModal(), 'show').mockReturnValue();

  await fixture.componentInstance.triggerPWA();
  expect(show).not.toHaveBeenCalled();
  // The account is looked up by host name, so the key has to be that of the test page.
  publicSettings.oneSignalWeb = { [location.hostname]: { appId: 'push', safariWebId: 'web.push' } };
  await fixture.componentInstance.triggerPWA();
  expect(show).toHaveBeenCalledOnce();

  const registerForPushNotifications = vi.fn();
  // Runs the pushed command immediately instead of queueing it.
  vi.stubGlobal('OneSignal', { push: (command: () => void) => command(), registerForPushNotifications });
  fixture.nativeElement.querySelector('.primary.button').click();
  // The click handler first awaits the permission, so the registration follows later.
  await vi.waitFor(() => expect(registerForPushNotifications).toHaveBeenCalledOnce());
  // The settings object is shared by its importers, so the account must not remain for other
  // tests.
  delete publicSettings.oneSignalWeb;
  vi.unstubAllGlobals();
});
