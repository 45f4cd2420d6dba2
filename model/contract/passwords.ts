import type { HashedPassword, Login } from './accounts';

/** Whose account a mailed link is for. */
export interface LinkOwner {
  address: string;
  /** Whoever opened the link is signed in to that account. */
  isOwn: boolean;
}

/** The care of passwords and e-mail addresses. The tokens come by mail and work once. */
export interface PasswordMethods {
  /** Mails the account's owner a link to choose a new password; fails when nobody has the address. */
  forgotPassword(email: string): void;
  /** Whose password a link changes, of either kind; false once it is used up or too old. */
  passwordLinkOwner(token: string): LinkOwner | false;
  /**
   * Ends the user's logins on all devices, and signs them in here. Whoever proves for the first time that the address is
   * theirs owns the account: nobody else's way in is left.
   */
  resetPassword(token: string, newPassword: HashedPassword): Login;
  /** Confirms the address for somebody who is in its account. All others learn whose it is, and keep the link. */
  verifyEmail(token: string): LinkOwner;
  /** Mails the caller another link to confirm the own address. */
  sendVerificationMail(): void;
  changePassword(oldPassword: HashedPassword, newPassword: HashedPassword): void;
  /** Gives a patient whose social login came without an address one. */
  updatePatientEmail(email: string): void;
}
