import type { UserEnv } from '@model/records/user';

/** Accounts and questions name the phone app differently. */
type Device = Partial<UserEnv> & { isCordova?: boolean };

const isPhoneApp = (device: Device): boolean => !!(device.isPhoneApp ?? device.isCordova);

/** The icon of where somebody uses Kelvora: the phone app, by the phone's maker, or a browser. */
export function getPlatformIcon(device: Device): string {
  if (isPhoneApp(device) && device.os?.includes('iOS')) return 'apple';
  if (isPhoneApp(device) && device.os?.includes('Android')) return 'android';
  return 'globe';
}

export const describeDevice = (device: Device): string =>
  `${device.description ?? ''} [cordova:${isPhoneApp(device)}]`;
