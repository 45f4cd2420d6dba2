/*
 * Keeps a user and a sign-up token in signals, and a copy of both in session storage so that a
 * sign-up survives a reload. `set` fills both places, `restorePending` feeds the copy back through
 * `set`, and `reset` clears everything.
 */
import { Injectable, signal } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';
import type { User } from '@model/records/user';

interface SignUpToken {
  /** `sequence` is a login token. */
  userToken: { sequence: string };
}

const PENDING_SIGN_UP_KEY = 'pending-sign-up';

/** Stores the signed-in user, or a new user of a social login who must still accept the terms. */
@Injectable({ providedIn: 'root' })
export class ExistingUserService {
  private readonly currentUser = signal<User | null>(null);
  private readonly currentToken = signal<SignUpToken | null>(null);
  readonly user = this.currentUser.asReadonly();
  readonly token = this.currentToken.asReadonly();

  set(details: unknown): void {
    const { token, ...user } = (details ?? {}) as User & { token?: SignUpToken };
    // Details without a token, or null, leave the current state as it is.
    if (!token) return;
    this.setToken(token);
    this.setUser(user);
    safeSessionStorage.set(PENDING_SIGN_UP_KEY, JSON.stringify(details));
  }

  restorePending(): void {
    // A token in memory wins over the stored copy.
    if (!this.currentToken()) this.set(JSON.parse(safeSessionStorage.get(PENDING_SIGN_UP_KEY) ?? 'null'));
  }

  /**
   * Changes memory only: after a reload, `restorePending` returns the user as `set` stored it.
   */
  setUser(user: User): void {
    this.currentUser.set(user);
  }

  setToken(token: SignUpToken): void {
    this.currentToken.set(token);
  }

  reset(): void {
    this.currentUser.set(null);
    this.currentToken.set(null);
    safeSessionStorage.remove(PENDING_SIGN_UP_KEY);
  }
}
