import { randomBytes } from 'node:crypto';
import type { PhoneCredential, SocialCredential, SocialProvider } from '../../model/contract/accounts';
import { newId } from '../../model/rules/new-id';
import { MINUTE } from '../../model/tables/durations';

export interface SocialIdentity {
  id: string;
  email?: string;
  firstName?: string;
  lastName?: string;
}

interface Answer {
  provider: SocialProvider;
  identity: SocialIdentity;
  state: string;
  expires: number;
}

const LIFETIME = 5 * MINUTE;

/** Simulates the sign-in providers (Google, Facebook, Apple), and stores which account belongs to which person. */
export class SocialLogins {
  private readonly answers = new Map<string, Answer>();
  private readonly userIds = new Map<string, string>();
  private readonly pending = new Map<string, Pick<Answer, 'provider' | 'identity'>>();

  constructor(private readonly now: () => Date) {}

  /** Returns a sign-in code for the person. The client has to send the same `state` with the code. */
  issueCode(provider: SocialProvider, identity: SocialIdentity, state: string): string {
    const now = this.now().getTime();
    for (const [former, { expires }] of this.answers) if (expires <= now) this.answers.delete(former);
    const code = randomBytes(32).toString('base64url');
    this.answers.set(code, { provider, identity, state, expires: now + LIFETIME });
    return code;
  }

  /** Returns the person to whom the code was issued. Each code can be tried only once. */
  redeem(credential: SocialCredential | PhoneCredential): SocialIdentity | undefined {
    const { provider } = credential;
    const [code, state] =
      'accessToken' in credential
        ? [credential.accessToken, credential.userId]
        : [credential.code, credential.state];
    const answer = this.answers.get(code);
    this.answers.delete(code);
    const isValid =
      answer?.provider === provider && answer.state === state && answer.expires > this.now().getTime();
    if (!isValid) return undefined;
    // Apple's tokens contain no name, so the phone app sends the name separately.
    const { firstName, lastName } = credential as Partial<PhoneCredential>;
    return { firstName, lastName, ...answer.identity };
  }

  userId(provider: SocialProvider, identity: SocialIdentity): string | undefined {
    return this.userIds.get(`${provider} ${identity.id}`);
  }

  link(provider: SocialProvider, identity: SocialIdentity, userId: string): void {
    this.userIds.set(`${provider} ${identity.id}`, userId);
  }

  unlink(userId: string): void {
    for (const [identity, linked] of this.userIds) if (linked === userId) this.userIds.delete(identity);
  }

  /** Stores a person who has yet to accept the terms, and returns the id of their future account. */
  hold(provider: SocialProvider, identity: SocialIdentity): string {
    const userId = this.userId(provider, identity) ?? newId();
    this.link(provider, identity, userId);
    this.pending.set(userId, { provider, identity });
    return userId;
  }

  held(userId: string): Pick<Answer, 'provider' | 'identity'> | undefined {
    return this.pending.get(userId);
  }

  release(userId: string): void {
    this.pending.delete(userId);
  }
}
