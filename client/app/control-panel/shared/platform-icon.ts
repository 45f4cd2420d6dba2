import type { UserEnv } from '@model/records/user';

type Device = Pick<UserEnv, 'isPhoneApp' | 'os'> & Partial<UserEnv>;

/** The icon of where somebody uses Kelvora: the phone app, by the phone's maker, or a browser. */
export function getPlatformIcon({ isPhoneApp, os }: Device): string {
  if (isPhoneApp && os?.includes('iOS')) return 'apple';
  if (isPhoneApp && os?.includes('Android')) return 'android';
  return 'globe';
}

export const describeDevice = ({ description, isPhoneApp }: Device): string =>
  `${description ?? ''} [cordova:${!!isPhoneApp}]`;
