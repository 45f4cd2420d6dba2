import type { Login } from './accounts';

/** The care of passwords and e-mail addresses. The tokens come by mail and work once. */
export interface PasswordMethods {
  /** Mails the account's owner a link to choose a new password; fails when nobody has the address. */
  forgotPassword(email: string): void;
  /**
   * Ends the user's logins on all devices and signs this connection in, for its lifetime. Answers with the user's id.
   */
  resetPassword(token: string, newPassword: string): string;
  /** Confirms the user's address, and signs them in. */
  verifyEmail(token: string): Login;
  changePassword(oldPassword: string, newPassword: string): void;
  /** Gives a patient whose social login came without an address one. */
  updatePatientEmail(email: string): void;
}
