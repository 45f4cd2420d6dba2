import type { HashedPassword, Login } from './accounts';

/** The care of passwords and e-mail addresses. The tokens come by mail and work once. */
export interface PasswordMethods {
  /** Mails the account's owner a link to choose a new password; fails when nobody has the address. */
  forgotPassword(email: string): void;
  /** Ends the user's logins on all devices, and signs them in here. */
  resetPassword(token: string, newPassword: HashedPassword): Login;
  /** Confirms the user's address, and signs them in. */
  verifyEmail(token: string): Login;
  changePassword(oldPassword: HashedPassword, newPassword: HashedPassword): void;
  /** Gives a patient whose social login came without an address one. */
  updatePatientEmail(email: string): void;
}
