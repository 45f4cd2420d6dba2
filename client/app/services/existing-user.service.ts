import { Injectable, signal } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';
import type { User } from '@model/records/user';

/** Lets a social sign-up go on once its terms are accepted. */
interface SignUpToken {
  /** `sequence` is a token that signs in. */
  userToken: { sequence: string };
}

/** Under this key the tab keeps a social sign-up whose terms are still to be accepted. */
const PENDING = 'pending-sign-up';

/** The signed-in user, or the one whom a social sign-up has brought but who still has to accept the terms. */
@Injectable({ providedIn: 'root' })
export class ExistingUserService {
  private readonly heldUser = signal<User | null>(null);
  private readonly heldToken = signal<SignUpToken | null>(null);
  readonly user = this.heldUser.asReadonly();
  readonly token = this.heldToken.asReadonly();

  /** Takes the details of a refused social login; others than those of a pending sign-up change nothing. */
  set(details: unknown): void {
    const { token, ...user } = (details ?? {}) as User & { token?: SignUpToken };
    if (!token) return;
    this.setToken(token);
    this.setUser(user);
    safeSessionStorage.set(PENDING, JSON.stringify(details));
  }

  /** Whoever reads the terms elsewhere may find the page loaded anew. */
  restorePending(): void {
    if (!this.heldToken()) this.set(JSON.parse(safeSessionStorage.get(PENDING) ?? 'null'));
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
    safeSessionStorage.remove(PENDING);
  }
}
