/*
 * Signs people in and out. `login` picks a way by the field that the credentials contain: a token
 * to resume, an impersonation, or else proof of identity that `identify` turns into a user id.
 * Each successful way ends in `signIn`, which binds the user and a token to the connection. A
 * social login by an unknown person creates no user: it ends in an error that carries a pending
 * account for the sign-up.
 */
import type {
  AccountMethods,
  Credentials,
  HashedPassword,
  Login,
  PhoneCredential,
  SocialCredential,
} from '../../model/contract/accounts';
import type { PendingAccount } from '../../model/contract/sign-up';
import { PlatformError } from '../../model/ddp/messages';
import { hashPassword } from '../../model/rules/credentials';
import type { TokenPurpose } from '../accounts/credentials';
import { revokeAccess, hasUnverifiedEmail, userOfToken } from '../accounts/account-access';
import { RequestContext, Handlers, requireRole } from '../ddp/handlers';
import { matching, oneOf, record, Shape } from '../ddp/shapes';

/** The client checks the strength of a password, because the hash doesn't reveal it. */
export const hashedPassword: Shape<HashedPassword> = record({
  digest: matching(/^[\da-f]{64}$/),
  algorithm: oneOf(['sha-256']),
});

export const userByEmail = ({ users }: RequestContext, email: unknown) =>
  users.findOne(
    (user) => !!user.emails?.some(({ address }) => address === String(email).trim().toLowerCase()),
  );

const loginRefused = () => new PlatformError(403, 'Login refused');

/**
 * Returns a user id or throws, and never returns an empty result. A token that isn't valid falls
 * through to the general refusal at the end.
 */
async function identify(call: RequestContext, credentials: Credentials): Promise<string> {
  const { credentials: store } = call;
  if ('token' in credentials) {
    const userId = String(credentials.selector.id);
    const { token } = credentials;
    // The account is looked up before this is called, so a sign-up token isn't redeemed while
    // there is no account.
    const isValid = (purpose: TokenPurpose) => !!store.redeem(token, purpose, userId);
    // A sign-up token has no account until the person has accepted the terms.
    if (call.users.get(userId) && (isValid('one-time-login') || isValid('sign-up'))) return userId;
  }
  if ('social' in credentials) return identifySocially(call, credentials.social);
  if ('password' in credentials) {
    const user = userByEmail(call, credentials.user?.email);
    if (!user) throw new PlatformError(403, 'User not found');
    if (!store.hasPassword(user._id)) throw new PlatformError(403, 'User has no password set');
    const password: unknown = credentials.password;
    // Other DDP clients may send the password unhashed.
    const hashed = typeof password === 'string' ? hashPassword(password) : hashedPassword(password);
    if (await store.checkPassword(user._id, hashed)) return user._id;
    throw new PlatformError(403, 'Incorrect password');
  }
  throw loginRefused();
}

function identifySocially(call: RequestContext, credential: SocialCredential | PhoneCredential): string {
  const { credentials, socialLogins, users } = call;
  const { provider } = credential;
  const identity = socialLogins.redeem(credential);
  if (!identity) throw loginRefused();

  const { email, firstName, lastName } = identity;
  // An identity that is already linked wins over the address, so a person who has since changed
  // their address still reaches the same account.
  const user = users.get(socialLogins.userId(provider, identity)) ?? (email && userByEmail(call, email));
  if (user) {
    // Only accounts whose first role is patient may continue. This comes before the linking, so a
    // refused login changes nothing in the user's record.
    if (user.roles?.[0] !== 'patient') {
      throw new PlatformError('Dr login forbidden', 'Adresa de e-mail este deja folosită');
    }
    // False if the account was found only by its e-mail address.
    const isKnown = socialLogins.userId(provider, identity) === user._id;
    // If the address was never confirmed, a stranger may have created the account: revoke all access.
    const isClaimed = !isKnown && hasUnverifiedEmail(user);
    if (isClaimed) revokeAccess(call, user._id);
    socialLogins.link(provider, identity, user._id);
    // A claimed account loses its earlier `services`, such as a password, and keeps just this
    // provider. Other accounts keep theirs and gain the provider.
    users.update(user._id, {
      services: { ...(!isClaimed && user.services), [provider]: true },
      ...(!isKnown && { emails: [{ address: user.emails![0]!.address, verified: true }] }),
    });
    return user._id;
  }
  // The pending account needs both names for its patient profile. Existing users don't get this
  // far, so they can sign in without them.
  if (!firstName || !lastName) throw new PlatformError('Missing name field', 'Numele nu a fost transmis');

  const _id = socialLogins.hold(provider, identity);
  const pending: PendingAccount = {
    _id,
    emails: email ? [{ address: email }] : [],
    services: { [provider]: true },
    patientProfile: { firstName, lastName },
    // The token can be used repeatedly, because the response to the first login may get lost.
    token: { userToken: { sequence: credentials.issue(_id, 'sign-up') } },
  };
  // The client gets the pending account, with its sign-up token, as part of the error.
  throw new PlatformError(403, 'Social Login. Terms Agreement Error.', pending);
}

/**
 * The default token is issued only if the caller passes none. Resuming passes the token already in
 * use, and impersonation passes one that was issued with the administrator's own token.
 */
export function signIn(
  call: RequestContext,
  userId: string,
  token = call.credentials.issue(userId, 'login'),
): Login {
  call.signIn(userId, token);
  // Impersonation doesn't count as activity of the user.
  if (call.credentials.ownersOf(token, 'login').length === 1)
    call.users.update(userId, { lastActiveAt: call.now() });
  return { id: userId, token, tokenExpires: call.credentials.expiryOf(token) };
}

export const accountMethods = {
  async login(call, credentials) {
    if ('resume' in credentials) {
      const user = userOfToken(call, credentials.resume, 'login');
      if (!user) throw loginRefused();
      return signIn(call, user._id, credentials.resume);
    }
    if ('impersonate' in credentials) {
      // The role is checked before the lookup, so others don't learn whether the user exists.
      requireRole(call, 'admin');
      const user = call.users.get(credentials.impersonate);
      if (!user) throw loginRefused();
      return signIn(call, user._id, call.credentials.issue(user._id, 'login', call.loginToken));
    }
    return signIn(call, await identify(call, credentials));
  },
  logout(call) {
    // Both values are read before the connection is signed out, because the steps after that still
    // need them.
    const { userId, loginToken } = call;
    call.signIn(undefined);
    if (!userId || !loginToken) return;
    call.credentials.withdraw(loginToken);
    // Other connections of this user that were signed in with the same token must end too, as the
    // token is now withdrawn.
    call.disconnectOthers(userId, loginToken);
  },
} satisfies Handlers<AccountMethods>;
