/*
 * Keeps password hashes and expiring tokens, and decides whether a given password or token is
 * valid. Passwords go through salted scrypt and stay in memory; tokens are stored under their
 * SHA-256 hash and, if a file is given, are loaded from it at the start and written back after
 * changes. A token can depend on the login it was started from, so validity is decided along that
 * chain. `redeem` builds on `ownersOf`, and `save` drops the tokens that no longer hold.
 */
import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import type { HashedPassword } from '../../model/contract/accounts';
import { DAY } from '../../model/tables/durations';

const derive = promisify(scrypt) as (digest: string, salt: Buffer, length: number) => Promise<Buffer>;
/**
 * Unlike passwords, tokens are 32 random bytes, so a fast hash is enough. Without a salt, the same
 * token gives the same hash, which can therefore serve as the map key.
 */
const hashed = (token: unknown): string => createHash('sha256').update(String(token)).digest('base64');

export type TokenPurpose = 'login' | 'sign-up' | 'one-time-login' | 'reset-password' | 'verify-email';
const reusablePurposes: readonly TokenPurpose[] = ['login', 'sign-up'];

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
  /** Set while an administrator impersonates the user: hash of the administrator's login token. */
  login?: string;
}

const lifetimeInDays: Record<TokenPurpose, number> = {
  login: 90,
  'sign-up': 1,
  'one-time-login': 3,
  'reset-password': 3,
  'verify-email': 30,
};

/**
 * A missing or unreadable file gives an empty list. The next `save` then overwrites a damaged
 * file.
 */
function keptTokens(file: string | undefined): [string, Token][] {
  if (!file || !existsSync(file)) return [];
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as [string, Token][];
  } catch {
    console.error(`${file} is damaged: everybody has to sign in again.`);
    return [];
  }
}

/** Stores passwords and tokens as hashes, apart from the records, because clients receive the records. */
export class CredentialStore {
  private readonly passwords = new Map<string, PasswordHash>();
  private readonly tokens: Map<string, Token>;

  constructor(
    private readonly now: () => Date,
    private readonly file?: string,
  ) {
    this.tokens = new Map(keptTokens(file));
  }

  /** Stores the new password. Revokes all tokens of the user except login tokens. */
  async setPassword(userId: string, password: HashedPassword | PasswordHash): Promise<void> {
    this.passwords.set(userId, 'digest' in password ? await hashForStorage(password) : password);
    for (const purpose of ['reset-password', 'one-time-login', 'verify-email', 'sign-up'] as const) {
      this.revoke(userId, purpose);
    }
  }

  /**
   * Also ends impersonations that started from this user's logins: their tokens belong to other
   * users, but `save` drops them once the login is gone.
   */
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
    // `timingSafeEqual` throws on different lengths, so the length here must match the 32 bytes in
    // `hashForStorage`.
    const isRight = !!stored && timingSafeEqual(stored.hash, await derive(digest, stored.salt, 32));
    // The password may have been changed during the check.
    return isRight && this.passwords.get(userId) === stored;
  }

  /** Creates a token. If `login` is given, the token becomes invalid when this login ends. */
  issue(userId: string, purpose: TokenPurpose, login?: string): string {
    const token = randomBytes(32).toString('base64url');
    const expires = this.now().getTime() + lifetimeInDays[purpose] * DAY;
    // Only the hash is kept, so the token can't be read back later. If `login` is no longer valid,
    // `save` removes the new token at once.
    this.tokens.set(hashed(token), { userId, purpose, expires, login: login && hashed(login) });
    this.save();
    return token;
  }

  /**
   * An unknown token gives the start of 1970, which reads as long expired.
   */
  expiryOf(token: string): Date {
    return new Date(this.tokens.get(hashed(token))?.expires ?? 0);
  }

  /** Returns the token's user, followed by any impersonating administrators. Empty if the token is invalid. */
  ownersOf(token: unknown, purpose: TokenPurpose): string[] {
    const key = hashed(token);
    if (this.tokens.get(key)?.purpose !== purpose || !this.holds(key)) return [];
    const owners: string[] = [];
    // `holds` has already found each link of the chain, so the lookups can't fail. For a patient's
    // token issued from an administrator's login, the result is the patient's id, then the
    // administrator's.
    for (let next: string | undefined = key; next; next = this.tokens.get(next)!.login) {
      owners.push(this.tokens.get(next)!.userId);
    }
    return owners;
  }

  /** Returns a valid token's user, and deletes a one-time token. `expectedUserId` excludes tokens of other users. */
  redeem(token: unknown, purpose: TokenPurpose, expectedUserId?: string): string | undefined {
    const [userId] = this.ownersOf(token, purpose);
    // Returning here leaves the token unused, so a try for the wrong user doesn't consume it.
    if (!userId || (expectedUserId !== undefined && userId !== expectedUserId)) return undefined;
    if (!reusablePurposes.includes(purpose)) this.withdraw(String(token));
    return userId;
  }

  withdraw(token: string): void {
    this.tokens.delete(hashed(token));
    this.save();
  }

  revoke(userId: string, purpose: TokenPurpose, except?: string): void {
    // `except` is the token itself, while the map keys are hashes.
    const kept = except && hashed(except);
    for (const [key, token] of this.tokens) {
      if (token.userId === userId && token.purpose === purpose && key !== kept) this.tokens.delete(key);
    }
    this.save();
  }

  /**
   * A token holds up to and including its expiry time, and only while the login it depends on
   * holds too. A missing token has no `expires` and gives false.
   */
  private holds(key: string): boolean {
    const { expires, login } = this.tokens.get(key) ?? {};
    return !!expires && expires >= this.now().getTime() && (!login || this.holds(login));
  }

  private save(): void {
    // `holds` follows the whole chain, so one pass removes dependent tokens in whatever order they
    // are stored.
    for (const key of this.tokens.keys()) if (!this.holds(key)) this.tokens.delete(key);
    if (!this.file) return;
    mkdirSync(dirname(this.file), { recursive: true });
    writeFileSync(this.file, JSON.stringify([...this.tokens]), { mode: 0o600 });
  }
}
