import type { HashedPassword, Login } from './accounts';

/** Tokens come from links in e-mails and work only once. */
export interface PasswordMethods {
  /** E-mails a link for choosing a new password. Fails if no account has the address. */
  forgotPassword(account: { email: string }): void;
  /** Changes the password, and ends the user's other sessions. */
  resetPassword(token: string, newPassword: HashedPassword): Login;
  verifyEmail(token: string): Login;
  changePassword(oldPassword: HashedPassword, newPassword: HashedPassword): void;
  /** Only for patients whose social login didn't provide an e-mail address. */
  updatePatientEmail(email: string): void;
}
