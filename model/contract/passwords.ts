import type { HashedPassword, Login } from './accounts';

/** The care of passwords and e-mail addresses. The tokens come by mail and work once. */
export interface PasswordMethods {
  /** Mails the account's owner a link to choose a new password; fails when nobody has the address. */
  forgotPassword(account: { email: string }): void;
  /**
   * Ends the user's logins on all devices, and signs them in here. Whoever proves for the first time that the address is
   * theirs owns the account: nobody else's way in is left.
   */
  resetPassword(token: string, newPassword: HashedPassword): Login;
  /** Confirms the address, and signs its owner in. */
  verifyEmail(token: string): Login;
  changePassword(oldPassword: HashedPassword, newPassword: HashedPassword): void;
  /** Gives a patient whose social login came without an address one. */
  updatePatientEmail(email: string): void;
}
