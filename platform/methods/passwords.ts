import type { PasswordMethods } from '../../model/contract/passwords';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { hashForStorage, TokenPurpose } from '../accounts/credentials';
import { revokeAccess, hasUnverifiedEmail, userOfToken } from '../accounts/account-access';
import { RequestContext, Handlers, notAllowed, requireRole, requireUser } from '../ddp/handlers';
import { notifyAboutAccount } from '../notifications/notify';
import { hashedPassword, signIn, userByEmail } from './accounts';
import { newAddress, sendVerificationMail } from './sign-up';

/** Whose account a mailed link is for. */
function requireReader(call: RequestContext, token: string, purpose: TokenPurpose): User {
  const user = userOfToken(call, token, purpose);
  if (!user) throw new PlatformError(403, 'Token expired');
  return user;
}

const confirmed = ({ emails }: User): Partial<User> => ({
  emails: emails?.map((email) => ({ ...email, verified: true })),
});

export const passwordMethods = {
  forgotPassword(call, account) {
    const user = userByEmail(call, account?.email);
    if (!user) throw new PlatformError(403, 'User not found');
    const link = `reset-password/${call.credentials.issue(user._id, 'reset-password')}`;
    notifyAboutAccount(call, user, 'resetPassword', { link });
  },
  async resetPassword(call, token, newPassword) {
    // First, so that a refused password leaves the link as it was.
    const chosen = await hashForStorage(hashedPassword(newPassword));
    const user = requireReader(call, token, 'reset-password');
    const { _id, services } = user;
    // Somebody else may have made the account with this address: it is theirs no more.
    const isClaimed = hasUnverifiedEmail(user) && call.userId !== _id;
    if (isClaimed) revokeAccess(call, _id);
    await call.credentials.setPassword(_id, chosen);
    call.credentials.revoke(_id, 'login');
    call.disconnectOthers(_id);
    call.users.update(_id, {
      services: { ...(!isClaimed && services), password: true },
      ...confirmed(user),
    });
    return signIn(call, _id);
  },
  verifyEmail(call, token) {
    const user = requireReader(call, token, 'verify-email');
    // Who reads the mail may not be the one who made the account: only somebody who is in it shows that they are.
    if (call.userId !== user._id) throw notAllowed();
    call.credentials.revoke(user._id, 'verify-email');
    call.users.update(user._id, confirmed(user));
    return signIn(call, user._id, call.loginToken);
  },
  async changePassword(call, oldPassword, newPassword) {
    const { _id } = requireUser(call);
    const former = hashedPassword(oldPassword);
    const chosen = await hashForStorage(hashedPassword(newPassword));
    if (!(await call.credentials.checkPassword(_id, former))) {
      throw new PlatformError(403, 'Incorrect password');
    }
    await call.credentials.setPassword(_id, chosen);
    // Whoever knew the old one is out everywhere; this device stays.
    call.credentials.revoke(_id, 'login', call.loginToken);
    call.disconnectOthers(_id);
  },
  updatePatientEmail(call, email) {
    const { _id, emails, marketingCommunicationOptions = [] } = requireRole(call, 'patient');
    if (emails?.length) throw notAllowed();
    const address = newAddress(call, email);
    // It is given to be told of the answer.
    const consents = [...new Set([...marketingCommunicationOptions, 'account' as const])];
    const user = call.users.update(_id, { emails: [{ address }], marketingCommunicationOptions: consents })!;
    sendVerificationMail(call, user);
  },
} satisfies Handlers<PasswordMethods>;
