import type { HashedPassword } from '../contract/accounts';
import { sha256 } from './sha-256';

/** Characters. */
export const MIN_PASSWORD_LENGTH = 6;

/** Has the form of an e-mail address; whether it exists, only a mail can tell. */
export const isEmailAddress = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);

/** What is sent for a password, whenever one is asked for or chosen. */
export const hashPassword = (password: string): HashedPassword => ({
  digest: sha256(password),
  algorithm: 'sha-256',
});
