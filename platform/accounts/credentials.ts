import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import type { HashedPassword } from '../../model/contract/accounts';
import { DAY } from '../../model/tables/durations';

const derive = promisify(scrypt) as (digest: string, salt: Buffer, length: number) => Promise<Buffer>;
const hashed = (token: unknown): string => createHash('sha256').update(String(token)).digest('base64');

export type TokenPurpose = 'login' | 'sign-up' | 'one-time-login' | 'reset-password' | 'verify-email';
/** They work again and again, the others once. */
const lasting: readonly TokenPurpose[] = ['login', 'sign-up'];

/** A password as it is kept. */
export interface PasswordHash {
  salt: Buffer;
  hash: Buffer;
}

export async function hashForStorage({ digest }: HashedPassword): Promise<PasswordHash> {
  const salt = randomBytes(16);
  return { salt, hash: await derive(digest, salt, 32) };
}

interface Token {
  userId: string;
  purpose: TokenPurpose;
  expires: number;
  /** The login that it was made with, and ends with. */
  login?: string;
}

const lifetimeInDays: Record<TokenPurpose, number> = {
  login: 90,
  'sign-up': 1,
  'one-time-login': 3,
  'reset-password': 3,
  'verify-email': 30,
};

function keptTokens(file: string | undefined): [string, Token][] {
  if (!file || !existsSync(file)) return [];
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as [string, Token][];
  } catch {
    console.error(`${file} is damaged: everybody has to sign in again.`);
    return [];
  }
}

/**
 * Passwords and tokens, kept apart from the records so that no publication can show them, and only as
 * hashes. Logins outlive a restart of the platform when a file is given for them.
 */
export class CredentialStore {
  private readonly passwords = new Map<string, PasswordHash>();
  private readonly tokens: Map<string, Token>;

  constructor(
    private readonly now: () => Date,
    private readonly file?: string,
  ) {
    this.tokens = new Map(keptTokens(file));
  }

  /** Links that were mailed before, whatever for, are worth nothing from then on. */
  async setPassword(userId: string, password: HashedPassword | PasswordHash): Promise<void> {
    this.passwords.set(userId, 'digest' in password ? await hashForStorage(password) : password);
    for (const purpose of ['reset-password', 'one-time-login', 'verify-email', 'sign-up'] as const) {
      this.revoke(userId, purpose);
    }
  }

  /** Ends every way in that the user has had so far. */
  forget(userId: string): void {
    this.passwords.delete(userId);
    for (const [key, token] of this.tokens) if (token.userId === userId) this.tokens.delete(key);
    this.save();
  }

  hasPassword(userId: string): boolean {
    return this.passwords.has(userId);
  }

  async checkPassword(userId: string, { digest }: HashedPassword): Promise<boolean> {
    const stored = this.passwords.get(userId);
    const isRight = !!stored && timingSafeEqual(stored.hash, await derive(digest, stored.salt, 32));
    // It may have been replaced meanwhile.
    return isRight && this.passwords.get(userId) === stored;
  }

  /** It may end with a login, if not before. */
  issue(userId: string, purpose: TokenPurpose, login?: string): string {
    const token = randomBytes(32).toString('base64url');
    const expires = this.now().getTime() + lifetimeInDays[purpose] * DAY;
    this.tokens.set(hashed(token), { userId, purpose, expires, login: login && hashed(login) });
    this.save();
    return token;
  }

  expiryOf(token: string): Date {
    return new Date(this.tokens.get(hashed(token))?.expires ?? 0);
  }

  /**
   * The user whom the token belongs to, and then those with whose logins it was made: somebody who acts in the user's
   * place, for one. Nobody once it has ended, or one of those logins.
   */
  ownersOf(token: unknown, purpose: TokenPurpose): string[] {
    const key = hashed(token);
    if (this.tokens.get(key)?.purpose !== purpose || !this.holds(key)) return [];
    const owners: string[] = [];
    for (let next: string | undefined = key; next; next = this.tokens.get(next)!.login) {
      owners.push(this.tokens.get(next)!.userId);
    }
    return owners;
  }

  /** The user whom the token belongs to; a one-time token is used up by this, unless it is another user's. */
  redeem(token: unknown, purpose: TokenPurpose, expectedUserId?: string): string | undefined {
    const [userId] = this.ownersOf(token, purpose);
    if (!userId || (expectedUserId !== undefined && userId !== expectedUserId)) return undefined;
    if (!lasting.includes(purpose)) this.withdraw(String(token));
    return userId;
  }

  /** Makes one token worthless. */
  withdraw(token: string): void {
    this.tokens.delete(hashed(token));
    this.save();
  }

  /** Makes all the user's tokens of one kind worthless, but for one: with `login`, the logins on every device. */
  revoke(userId: string, purpose: TokenPurpose, except?: string): void {
    const kept = except && hashed(except);
    for (const [key, token] of this.tokens) {
      if (token.userId === userId && token.purpose === purpose && key !== kept) this.tokens.delete(key);
    }
    this.save();
  }

  private holds(key: string): boolean {
    const { expires, login } = this.tokens.get(key) ?? {};
    return !!expires && expires >= this.now().getTime() && (!login || this.holds(login));
  }

  /** What has ended is thrown away. */
  private save(): void {
    for (const key of this.tokens.keys()) if (!this.holds(key)) this.tokens.delete(key);
    if (!this.file) return;
    mkdirSync(dirname(this.file), { recursive: true });
    writeFileSync(this.file, JSON.stringify([...this.tokens]), { mode: 0o600 });
  }
}
