import type { UserEnv } from '@model/records/user';

/** Some records have `isCordova` instead of `isPhoneApp`. */
type Device = Partial<UserEnv> & { isCordova?: boolean };

const isPhoneApp = (device: Device): boolean => !!(device.isPhoneApp ?? device.isCordova);

/** Returns the icon for the phone app on iOS or Android, otherwise a globe. */
export function getPlatformIcon(device: Device): string {
  if (isPhoneApp(device) && device.os?.includes('iOS')) return 'apple';
  if (isPhoneApp(device) && device.os?.includes('Android')) return 'android';
  return 'globe';
}

export const describeDevice = (device: Device): string =>
  `${device.description ?? ''} [cordova:${isPhoneApp(device)}]`;
