import { randomBytes } from 'node:crypto';
import type { PhoneCredential, SocialCredential, SocialProvider } from '../../model/contract/accounts';
import { newId } from '../../model/rules/new-id';
import { MINUTE } from '../../model/tables/durations';

/** A person as a provider describes them. */
export interface SocialIdentity {
  /** The provider's own id of the person. */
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

/** Who came from a provider's page, and which account of the platform is theirs. */
export class SocialLogins {
  private readonly answers = new Map<string, Answer>();
  private readonly userIds = new Map<string, string>();
  private readonly pending = new Map<string, Pick<Answer, 'provider' | 'identity'>>();

  constructor(private readonly now: () => Date) {}

  /**
   * The code that the provider's page hands to the client whose login has this state. A phone's own sign-in hands over
   * one as its token, for the provider's id of the person.
   */
  issueCode(provider: SocialProvider, identity: SocialIdentity, state: string): string {
    const now = this.now().getTime();
    for (const [former, { expires }] of this.answers) if (expires <= now) this.answers.delete(former);
    const code = randomBytes(32).toString('base64url');
    this.answers.set(code, { provider, identity, state, expires: now + LIFETIME });
    return code;
  }

  /** Whom the code stands for. Any attempt uses it up. */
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
    // Apple's tokens don't tell the name: the phone does.
    const { firstName, lastName } = credential as Partial<PhoneCredential>;
    return { firstName, lastName, ...answer.identity };
  }

  userId(provider: SocialProvider, identity: SocialIdentity): string | undefined {
    return this.userIds.get(`${provider} ${identity.id}`);
  }

  link(provider: SocialProvider, identity: SocialIdentity, userId: string): void {
    this.userIds.set(`${provider} ${identity.id}`, userId);
  }

  /** Nobody whom a provider has vouched for so far gets into the account any more. */
  unlink(userId: string): void {
    for (const [identity, linked] of this.userIds) if (linked === userId) this.userIds.delete(identity);
  }

  /** Keeps the person until they accept the terms, under the id that their account will have. */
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
