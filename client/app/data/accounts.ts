import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import type { Credentials, Login, SocialProvider } from '@model/contract/accounts';
import { isEqual } from '@model/ddp/ejson';
import type { PlatformError } from '@model/ddp/messages';
import type { UserRole } from '@model/records/user';
import { hashPassword } from '@model/rules/credentials';
import { Users } from './collections';
import { exactlyOnce } from './exactly-once';
import { safeSessionStorage, safeLocalStorage } from './browser-storage';
import { PlatformConnection } from './platform-connection';
import { askProvider, SocialLoginRequest, takeRedirectAnswer } from './social-login';
import {
  areCredentialsRejected,
  isOutcomeUnknown,
  isRefused,
  areCredentialsAccepted,
  ConnectionError,
} from './connection-errors';

const LOGIN = 'login';
/** Tokens of logins that this device has forgotten, and that the platform has yet to end. */
const ENDED = 'ended-logins';
/** Before a server that can't tell is asked again. */
const RETRY_PAUSE = 3000;

/** A login as this device keeps it. */
interface KeptLogin {
  userId: string;
  token: string;
}

function stored<T = KeptLogin>(key: string, kept = safeLocalStorage): T | undefined {
  try {
    return JSON.parse(kept.get(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
function store(key: string, value: KeptLogin | readonly string[] | undefined, kept = safeLocalStorage): void {
  if (value) kept.set(key, JSON.stringify(value));
  else kept.remove(key);
}
/** As whom an administrator acts in this tab, while all others stay with the administrator's own login. */
const storedVisit = () => stored(LOGIN, safeSessionStorage);
const storedLogin = () => storedVisit() ?? stored(LOGIN);
const endedTokens = (): string[] => stored<string[]>(ENDED) ?? [];

/** Who is signed in on this client, and the ways in and out. A login is kept for the next visit. */
@Injectable({ providedIn: 'root' })
export class Accounts {
  private readonly connection = inject(PlatformConnection);
  private readonly login = signal(storedLogin());
  private readonly isVisit = signal(!!storedVisit());

  /** The signed-in user's id; a stored login counts from the start, until the server refuses it. */
  readonly userId = computed(() => this.login()?.userId ?? null);
  /** The signed-in user's own record, once it is here. */
  readonly user = computed(() => Users.get(this.userId()));
  readonly role = computed<UserRole | undefined>(() => this.user()?.roles?.[0]);
  /** An administrator is acting as another user. */
  readonly isImpersonating = this.isVisit.asReadonly();
  /** The login ended without a logout on this page: the server refused it, or another tab signed out. */
  readonly isLoginLost = signal(false);

  /** Why a social login that came back to the page by a redirect came to nothing. */
  readonly pageLoadLoginError = signal<PlatformError | undefined>(undefined);

  private confirmedUserId: string | null = null;
  /** What the latest sign-up on this page has made an account for. */
  private created: Credentials | undefined;
  private readonly loginHooks = new Set<() => void>();
  private readonly loginFailureHooks = new Set<(error: PlatformError) => void>();
  private readonly logoutHooks = new Set<() => void>();

  constructor() {
    addEventListener('storage', ({ key }) => {
      if (key === LOGIN) void this.follow();
    });
  }

  /** Signs the stored login in again; called at the start of every connection. */
  resume(): Promise<unknown> | undefined {
    endedTokens().forEach((token) => void this.end(token));
    const login = untracked(this.login);
    return login && this.renew(login);
  }

  /** Signs in with a login that this device keeps. */
  private async renew({ token }: KeptLogin): Promise<void> {
    try {
      await this.signIn({ resume: token });
    } catch (error) {
      // The next connection asks again.
      if (!isRefused(error)) return;
      if (!areCredentialsRejected(error)) {
        await new Promise((resolve) => setTimeout(resolve, RETRY_PAUSE));
      } else if (storedVisit()?.token === token) {
        // The administrator's own login goes on.
        store(LOGIN, undefined, safeSessionStorage);
      } else if (stored(LOGIN)?.token === token) store(LOGIN, undefined);
      await this.follow();
    }
  }

  /** The login that the device keeps is what counts: another tab may have changed it, even while this one slept. */
  private async follow(): Promise<void> {
    const login = stored(LOGIN) && storedLogin();
    if (!login) {
      this.endSoon(storedVisit());
      return this.signedOut(true);
    }
    // What one user was writing here is not for the next one to read, nor to send.
    const userId = untracked(this.userId);
    if (userId && userId !== login.userId) return location.reload();
    return this.renew(login);
  }

  async loginWithPassword(email: string, password: string): Promise<void> {
    await this.signIn({ user: { email }, password: hashPassword(password) });
  }

  async loginWithToken(selector: { id: string }, token: string): Promise<void> {
    await this.signIn({ selector, token });
  }

  /** With an address to return to, this page is left and the login ends on the next one. */
  async loginWithSocial(provider: SocialProvider, request: SocialLoginRequest): Promise<void> {
    await this.signIn({ social: await askProvider(provider, request) });
  }

  /** Ends a social login that brings the browser back to this page. */
  async completeRedirectLogin(): Promise<void> {
    try {
      const social = takeRedirectAnswer();
      if (social) await this.signIn({ social });
    } catch (error) {
      this.pageLoadLoginError.set(error as PlatformError);
    }
  }

  /**
   * Makes an account and signs in to it. If the answer is lost, the sign-in tells whether the account is there: nobody
   * else can have chosen the same credentials. If the sign-in fails, the next try leaves the account as it is.
   */
  async signUp(create: () => Promise<void>, credentials: Credentials): Promise<void> {
    const isSignedIn =
      !isEqual(credentials, this.created) &&
      (await exactlyOnce(create, () => areCredentialsAccepted(this.signIn(credentials))));
    this.created = credentials;
    if (!isSignedIn) await this.signIn(credentials);
  }

  /** Confirms an address by the link that was mailed there. */
  async verifyEmail(token: string): Promise<void> {
    const verify = () => this.connection.call('verifyEmail', token);
    // The link works once: after a lost answer the record of whoever is signed in tells more.
    const isVerified = () => this.user()?.emails?.some(({ verified }) => verified);
    const login = await exactlyOnce(verify, async () => isVerified() || verify());
    if (login !== true) this.signedIn(login);
  }

  /** This device forgets the login at once; the platform ends it as soon as it can be reached. */
  logout(): void {
    // The line closes with the logout.
    const userId = untracked(this.userId);
    if (userId) this.connection.callUnlessImpersonating('clearConnection', userId);
    this.endSoon(storedVisit(), stored(LOGIN));
    store(LOGIN, undefined);
    this.signedOut(false);
  }

  async impersonate(userId: string): Promise<void> {
    this.signedIn(await this.connection.call('login', { impersonate: userId }), true);
  }

  async stopImpersonating(): Promise<void> {
    const [visit, own] = [storedVisit(), stored(LOGIN)];
    if (!visit || !own) return;
    const login = await this.connection.call('login', { resume: own.token });
    this.endSoon(visit);
    this.signedIn(login);
  }

  /** Runs after each login, and at once when somebody is signed in already. */
  onLogin(hook: () => void): () => void {
    this.loginHooks.add(hook);
    if (this.confirmedUserId) hook();
    return () => this.loginHooks.delete(hook);
  }

  /** Runs whenever the server refuses a login that somebody has asked for. */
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
      // Whoever has logged out in the meantime stays out.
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
    // Some tokens work again for a while. One that doesn't leaves open whether it did the first time.
    if ('token' in credentials) return exactlyOnce(ask, ask);
    try {
      return await ask();
    } catch (error) {
      // A password proves who one is as often as need be.
      if (
        !isOutcomeUnknown(error) ||
        !('password' in credentials) ||
        !(await (error as ConnectionError).restored())
      ) {
        throw error;
      }
      return this.askForLogin(credentials);
    }
  }

  /** With the next connection, which a logout brings at once. */
  private endSoon(...logins: (KeptLogin | undefined)[]): void {
    const tokens = logins.flatMap((login) => login?.token ?? []);
    if (tokens.length) store(ENDED, [...endedTokens(), ...tokens]);
  }

  /** The connection is nobody's yet, and will be again after this. */
  private async end(token: string): Promise<void> {
    try {
      await Promise.all([this.connection.call('login', { resume: token }), this.connection.call('logout')]);
    } catch (error) {
      // A refused token has been ended before: the answer was lost.
      if (!areCredentialsRejected(error)) return;
    }
    const others = endedTokens().filter((other) => other !== token);
    store(ENDED, others.length ? others : undefined);
  }

  private signedIn({ id: userId, token }: Login, isVisit = storedVisit()?.token === token): void {
    const former = stored(LOGIN);
    // By a link that was mailed to somebody else.
    if (!isVisit && former && former.userId !== userId) {
      this.endSoon(storedVisit(), former);
      this.signedOut(false);
    }
    const login = { userId, token };
    store(LOGIN, isVisit ? login : undefined, safeSessionStorage);
    if (!isVisit) store(LOGIN, login);
    this.isVisit.set(isVisit);
    this.login.set(login);
    this.isLoginLost.set(false);
    // A renewed connection resumes the same login: nothing new for anyone.
    if (this.confirmedUserId === userId) return;
    this.confirmedUserId = userId;
    this.loginHooks.forEach((hook) => hook());
  }

  private signedOut(isLoginLost: boolean): void {
    if (!untracked(this.login)) return;
    store(LOGIN, undefined, safeSessionStorage);
    this.isVisit.set(false);
    this.login.set(undefined);
    this.isLoginLost.set(isLoginLost);
    this.confirmedUserId = null;
    this.logoutHooks.forEach((hook) => hook());
  }
}
