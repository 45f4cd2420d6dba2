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
  private readonly heldUser = signal<User | null>(null);
  private readonly heldToken = signal<SignUpToken | null>(null);
  readonly user = this.heldUser.asReadonly();
  readonly token = this.heldToken.asReadonly();

  set(details: unknown): void {
    const { token, ...user } = (details ?? {}) as User & { token?: SignUpToken };
    if (!token) return;
    this.setToken(token);
    this.setUser(user);
    safeSessionStorage.set(PENDING_SIGN_UP_KEY, JSON.stringify(details));
  }

  restorePending(): void {
    if (!this.heldToken()) this.set(JSON.parse(safeSessionStorage.get(PENDING_SIGN_UP_KEY) ?? 'null'));
  }

  setUser(user: User): void {
    this.heldUser.set(user);
  }

  setToken(token: SignUpToken): void {
    this.heldToken.set(token);
  }

  reset(): void {
    this.heldUser.set(null);
    this.heldToken.set(null);
    safeSessionStorage.remove(PENDING_SIGN_UP_KEY);
  }
}
