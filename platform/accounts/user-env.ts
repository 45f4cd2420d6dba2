/*
 * Bounds what a client reports about itself. `date`, `appVersion` and `isPhoneApp` must pass their
 * shapes, while null or undefined in the other fields becomes null.
 */
import type { UserEnv } from '../../model/records/user';
import { date, bool, number, oneLine, record, Shape, text } from '../ddp/shapes';

const orNull =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value) =>
    value === null || value === undefined ? null : shape(value);
const name = orNull(text(1000));
const size = orNull(number());

/**
 * Anything but a string gives undefined; a long string is cut, not refused.
 */
export const visitSource = (value: unknown): string | undefined =>
  typeof value === 'string' ? oneLine(value).slice(0, 1000) : undefined;

export const userEnvironment: Shape<UserEnv> = record({
  userId: name,
  date,
  appVersion: text(100),
  isPhoneApp: bool,
  screenWidth: size,
  screenHeight: size,
  name,
  version: name,
  product: name,
  manufacturer: name,
  layout: name,
  os: name,
  description: name,
  prerelease: name,
  userAgent: name,
});
