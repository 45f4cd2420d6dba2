/*
 * Account input rules: an email domain needs a dot, so "a@b" fails, and a password digest names
 * its algorithm.
 */
import type { HashedPassword } from '../contract/accounts';
import { sha256 } from './sha-256';

export const MIN_PASSWORD_LENGTH = 6;

export const isEmailAddress = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);

export const hashPassword = (password: string): HashedPassword => ({
  digest: sha256(password),
  algorithm: 'sha-256',
});
