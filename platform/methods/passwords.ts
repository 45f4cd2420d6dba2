import type { PasswordMethods } from '../../model/contract/passwords';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { hashForStorage, TokenPurpose } from '../accounts/credentials';
import { revokeAccess, hasUnverifiedEmail, userOfToken } from '../accounts/account-access';
import { RequestContext, Handlers, notAllowed, requireRole, requireUser } from '../ddp/handlers';
import { notifyAboutAccount } from '../notifications/notify';
import { hashedPassword, signIn, userByEmail } from './accounts';
import { newAddress, sendVerificationMail } from './sign-up';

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
    // Check the new password before anything is changed.
    const chosen = await hashForStorage(hashedPassword(newPassword));
    const user = requireReader(call, token, 'reset-password');
    const { _id, services } = user;
    // If the address was never confirmed, a stranger may have created the account: revoke all access.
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
    // A stranger may have created the account, so the link works only for users who are signed in to this account.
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
    // Somebody else may know the old password, so only this device stays signed in.
    call.credentials.revoke(_id, 'login', call.loginToken);
    call.disconnectOthers(_id);
  },
  updatePatientEmail(call, email) {
    const { _id, emails, marketingCommunicationOptions = [] } = requireRole(call, 'patient');
    if (emails?.[0]?.address) throw notAllowed();
    const address = newAddress(call, email);
    // Patients who add an e-mail address agree to be notified of answers.
    const consents = [...new Set([...marketingCommunicationOptions, 'account' as const])];
    const user = call.users.update(_id, { emails: [{ address }], marketingCommunicationOptions: consents })!;
    sendVerificationMail(call, user);
  },
} satisfies Handlers<PasswordMethods>;
