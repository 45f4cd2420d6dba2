import type { LinkOwner, PasswordMethods } from '../../model/contract/passwords';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { Call, Handlers, notAllowed, requireRole, requireUser } from '../ddp/handlers';
import { tellUser } from '../notifications/notify';
import { hashedPassword, signIn, userByEmail } from './accounts';
import { newAddress, sendVerificationMail } from './sign-up';

/** The owner of a mailed token, which is used up by this. */
function ownerOf(call: Call, token: string, purpose: 'reset-password' | 'verify-email') {
  const user = call.users.get(call.credentials.redeem(token, purpose));
  if (!user) throw new PlatformError(403, 'Token expired');
  return user;
}

const asLinkOwner = ({ userId }: Call, { _id, emails }: User): LinkOwner => ({
  address: emails![0]!.address,
  isOwn: _id === userId,
});

/** Whoever has opened a link that was mailed to the address reads what comes there. */
const confirmed = ({ emails }: User): Partial<User> => ({
  emails: emails?.map((email) => ({ ...email, verified: true })),
});

export const passwordMethods = {
  forgotPassword(call, email) {
    const user = userByEmail(call, email);
    if (!user) throw new PlatformError(403, 'User not found');
    const link = `reset-password/${call.credentials.issue(user._id, 'reset-password')}`;
    tellUser(call, user, 'resetPassword', { link });
  },
  passwordLinkOwner(call, token) {
    const user = call.users.get(call.credentials.ownerOf(token, 'reset-password'));
    return !!user && asLinkOwner(call, user);
  },
  async resetPassword(call, token, newPassword) {
    // First, so that a refused password leaves the link as it was.
    const chosen = hashedPassword(newPassword);
    const user = ownerOf(call, token, 'reset-password');
    const { _id, services } = user;
    await call.credentials.setPassword(_id, chosen);
    call.users.update(_id, { services: { ...services, password: true }, ...confirmed(user) });
    call.credentials.revoke(_id, 'login');
    call.disconnectOthers(_id);
    return signIn(call, _id);
  },
  verifyEmail(call, token) {
    const user = ownerOf(call, token, 'verify-email');
    call.users.update(user._id, confirmed(user));
    return asLinkOwner(call, user);
  },
  sendVerificationMail(call) {
    const user = requireUser(call);
    const [email] = user.emails ?? [];
    if (!email || email.verified) throw notAllowed();
    sendVerificationMail(call, user);
  },
  async changePassword(call, oldPassword, newPassword) {
    const { _id } = requireUser(call);
    const [former, chosen] = [oldPassword, newPassword].map(hashedPassword);
    if (!(await call.credentials.checkPassword(_id, former!))) {
      throw new PlatformError(403, 'Incorrect password');
    }
    await call.credentials.setPassword(_id, chosen!);
    // Whoever knew the old one is out everywhere; this device stays.
    call.credentials.revoke(_id, 'login', call.loginToken);
    call.disconnectOthers(_id);
  },
  updatePatientEmail(call, email) {
    const { _id, emails } = requireRole(call, 'patient');
    if (emails?.length) throw notAllowed();
    const address = newAddress(call, email);
    sendVerificationMail(call, call.users.update(_id, { emails: [{ address }] })!);
  },
} satisfies Handlers<PasswordMethods>;
