import { computed, inject, Injectable, signal } from '@angular/core';
import type { Credentials, HashedPassword, Login, SocialProvider } from '@model/contract/accounts';
import { isEqual } from '@model/ddp/ejson';
import type { PlatformError } from '@model/ddp/messages';
import type { UserRole } from '@model/records/user';
import { Users } from './collections';
import { exactlyOnce, repeatIfLost, whenSavesEnd } from './exactly-once';
import { safeSessionStorage, safeLocalStorage } from './browser-storage';
import { PlatformConnection } from './platform-connection';
import { askProvider, SocialLoginRequest, takeRedirectAnswer } from './social-login';
import {
  isPermanentlyRefused,
  isOutcomeUnknown,
  areCredentialsAccepted,
  ConnectionError,
  retryDelay,
} from './connection-errors';

const LOGIN = 'login';
/** The storage key for tokens of logins that the server must still end. */
const ENDED = 'ended-logins';
/** Shorter than for other requests, because the server refuses most of them until the login succeeds. */
const MAX_LOGIN_RETRY_DELAY_MS = 16_000;

interface StoredLogin {
  userId: string;
  token: string;
}

function stored<T = StoredLogin>(key: string, kept = safeLocalStorage): T | undefined {
  try {
    return JSON.parse(kept.get(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
function store(
  key: string,
  value: StoredLogin | readonly string[] | undefined,
  kept = safeLocalStorage,
): void {
  if (value) kept.set(key, JSON.stringify(value));
  else kept.remove(key);
}
/** An administrator's login as another user, which is stored per tab. */
const storedImpersonation = () => stored(LOGIN, safeSessionStorage);
const storedLogin = () => storedImpersonation() ?? stored(LOGIN);
const endedTokens = (): string[] => stored<string[]>(ENDED) ?? [];

@Injectable({ providedIn: 'root' })
export class Accounts {
  private readonly connection = inject(PlatformConnection);
  private readonly login = signal(storedLogin());
  private readonly isImpersonation = signal(!!storedImpersonation());

  /** Set even before the server has confirmed a stored login. */
  readonly userId = computed(() => this.login()?.userId ?? null);
  readonly user = computed(() => Users.get(this.userId()));
  readonly role = computed<UserRole | undefined>(() => this.user()?.roles?.[0]);
  /** Undefined until the user's whole record has loaded. Until then, `user()` may contain only a part of it. */
  readonly loadedUser = computed(() => (this.role() ? this.user() : undefined));
  readonly isImpersonating = this.isImpersonation.asReadonly();
  /** Becomes true when the login ends without a logout in this tab, for example by a logout in another tab. */
  readonly isLoginLost = signal(false);

  readonly pageLoadLoginError = signal<PlatformError | undefined>(undefined);

  private confirmedUserId: string | null = null;
  private created: Credentials | undefined;
  private readonly loginHooks = new Set<() => void>();
  private readonly loginFailureHooks = new Set<(error: PlatformError) => void>();
  private readonly logoutHooks = new Set<() => void>();

  constructor() {
    addEventListener('storage', ({ key }) => {
      if (key === LOGIN) void this.applyStoredLogin();
    });
  }

  resume(): Promise<unknown> | undefined {
    endedTokens().forEach((token) => void this.end(token));
    const login = this.login() ?? storedLogin();
    return login && this.renew(login);
  }

  private async renew({ token }: StoredLogin, retries = 0): Promise<void> {
    const session = this.connection.session();
    try {
      await this.signIn({ resume: token });
    } catch (error) {
      if (!isPermanentlyRefused(error)) {
        await new Promise((resolve) => setTimeout(resolve, retryDelay(retries, MAX_LOGIN_RETRY_DELAY_MS)));
        // Each reconnect and each change of the stored login start a new series of retries.
        if (!session || session !== this.connection.session() || storedLogin()?.token !== token) return;
      } else if (storedImpersonation()?.token === token) {
        // End only the impersonation, and keep the administrator's own login.
        store(LOGIN, undefined, safeSessionStorage);
      } else if (stored(LOGIN)?.token === token) store(LOGIN, undefined);
      await this.applyStoredLogin(retries + 1);
    }
  }

  private async applyStoredLogin(retries = 0): Promise<void> {
    const login = stored(LOGIN) && storedLogin();
    if (!login) {
      this.endOnNextConnection(storedImpersonation());
      return this.signedOut(true);
    }
    // For another user, reload the page, which may still contain the previous user's texts.
    const userId = this.userId();
    if (userId && userId !== login.userId) return location.reload();
    return this.renew(login, retries);
  }

  async loginWithPassword(email: string, password: HashedPassword): Promise<void> {
    await this.signIn({ user: { email }, password });
  }

  async loginWithToken(selector: { id: string }, token: string): Promise<void> {
    await this.signIn({ selector, token });
  }

  /** With a `redirectUrl`, browsers leave this page, and `completeRedirectLogin` finishes the login. */
  async loginWithSocial(provider: SocialProvider, request: SocialLoginRequest): Promise<void> {
    await this.signIn({ social: await askProvider(provider, request) });
  }

  async completeRedirectLogin(): Promise<void> {
    try {
      const social = takeRedirectAnswer();
      if (social) await this.signIn({ social });
    } catch (error) {
      this.pageLoadLoginError.set(error as PlatformError);
    }
  }

  /** Creates an account and logs in. A second click with the same credentials creates no second account. */
  async signUp(create: () => Promise<void>, credentials: Credentials): Promise<void> {
    // True if an earlier click, or the lookup after a lost response, has already logged in.
    const isSignedIn = isEqual(credentials, this.created)
      ? this.login()
      : await exactlyOnce(create, () => areCredentialsAccepted(this.signIn(credentials)));
    this.created = credentials;
    if (!isSignedIn) await this.signIn(credentials);
  }

  async verifyEmail(token: string): Promise<void> {
    const verify = () => this.connection.call('verifyEmail', token);
    // The link works only once. After a lost response, check the signed-in user's record before trying again.
    const isVerified = () => this.user()?.emails?.some(({ verified }) => verified);
    const login = await exactlyOnce(verify, async () => isVerified() || verify());
    if (login !== true) this.signedIn(login);
  }

  /** Deletes the stored login, and ends it on the server: now if possible, otherwise on the next connection. */
  logout(): void {
    // Send these requests first, because `signedOut` closes the connection.
    const userId = this.userId();
    if (userId) {
      this.connection.callUnlessImpersonating('clearConnection', userId);
      // End the login now, because the user may close the browser before the next connection.
      void this.connection.call('logout');
    }
    this.endOnNextConnection(storedImpersonation(), stored(LOGIN));
    store(LOGIN, undefined);
    this.signedOut(false);
  }

  async impersonate(userId: string): Promise<void> {
    this.signedIn(await this.connection.callWithLatestRecords('login', { impersonate: userId }), true);
  }

  async stopImpersonating(): Promise<void> {
    // Wait for unsent saves, because after the new login they would be sent as the administrator.
    await new Promise<void>(whenSavesEnd);
    const [impersonation, own] = [storedImpersonation(), stored(LOGIN)];
    if (!impersonation || !own) return;
    const login = await this.connection.call('login', { resume: own.token });
    this.endOnNextConnection(impersonation);
    this.signedIn(login);
  }

  /** Runs the hook when a user signs in. May run it immediately. */
  onLogin(hook: () => void): () => void {
    this.loginHooks.add(hook);
    if (this.confirmedUserId) hook();
    return () => this.loginHooks.delete(hook);
  }

  /** A failed login with a stored token doesn't run the hook. */
  onLoginFailure(hook: (error: PlatformError) => void): () => void {
    this.loginFailureHooks.add(hook);
    return () => this.loginFailureHooks.delete(hook);
  }

  onLogout(hook: () => void): () => void {
    this.logoutHooks.add(hook);
    return () => this.logoutHooks.delete(hook);
  }

  private async signIn(credentials: Credentials): Promise<void> {
    try {
      const login = await this.askForLogin(credentials);
      // Ignore the response if the stored login has changed since the request, for example by a logout.
      if ('resume' in credentials && storedLogin()?.token !== credentials.resume) return;
      this.signedIn(login);
    } catch (error) {
      if (!('resume' in credentials)) {
        this.loginFailureHooks.forEach((hook) => hook(error as PlatformError));
      }
      throw error;
    }
  }

  private async askForLogin(credentials: Credentials): Promise<Login> {
    const ask = () => this.connection.call('login', credentials);
    if ('token' in credentials) return repeatIfLost(ask);
    try {
      return await ask();
    } catch (error) {
      const isLost = isOutcomeUnknown(error) && 'password' in credentials;
      if (isLost && (await (error as ConnectionError).restored())) return this.askForLogin(credentials);
      throw error;
    }
  }

  private endOnNextConnection(...logins: (StoredLogin | undefined)[]): void {
    const tokens = logins.flatMap((login) => login?.token ?? []);
    if (tokens.length) store(ENDED, [...endedTokens(), ...tokens]);
  }

  /** Ends a login on the server. Must run before the user logs in on the same connection. */
  private async end(token: string): Promise<void> {
    try {
      await Promise.all([this.connection.call('login', { resume: token }), this.connection.call('logout')]);
    } catch (error) {
      if (!isPermanentlyRefused(error)) return;
    }
    const others = endedTokens().filter((other) => other !== token);
    store(ENDED, others.length ? others : undefined);
  }

  private signedIn(
    { id: userId, token }: Login,
    isImpersonation = storedImpersonation()?.token === token,
  ): void {
    const former = stored(LOGIN);
    // A link from an e-mail may log in another user: end the previous user's login.
    if (!isImpersonation && former && former.userId !== userId) {
      this.endOnNextConnection(storedImpersonation(), former);
      this.signedOut(false);
    }
    const login = { userId, token };
    store(LOGIN, isImpersonation ? login : undefined, safeSessionStorage);
    if (!isImpersonation) store(LOGIN, login);
    this.isImpersonation.set(isImpersonation);
    this.login.set(login);
    this.isLoginLost.set(false);
    // Don't run the hooks after each reconnect.
    if (this.confirmedUserId === userId) return;
    this.confirmedUserId = userId;
    this.loginHooks.forEach((hook) => hook());
  }

  private signedOut(isLoginLost: boolean): void {
    if (!this.login()) return;
    store(LOGIN, undefined, safeSessionStorage);
    this.isImpersonation.set(false);
    this.login.set(undefined);
    this.isLoginLost.set(isLoginLost);
    this.confirmedUserId = null;
    this.created = undefined;
    this.logoutHooks.forEach((hook) => hook());
  }
}
