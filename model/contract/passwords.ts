import type { HashedPassword, Login } from './accounts';

export interface PasswordMethods {
  /** E-mails a link for choosing a new password. Fails if no account has the address. */
  forgotPassword(account: { email: string }): void;
  /** Changes the password, and ends the user's other sessions. */
  resetPassword(token: string, newPassword: HashedPassword): Login;
  verifyEmail(token: string): Login;
  changePassword(oldPassword: HashedPassword, newPassword: HashedPassword): void;
  updatePatientEmail(email: string): void;
}
