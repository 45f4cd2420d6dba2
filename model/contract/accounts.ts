export type SocialProvider = 'facebook' | 'google' | 'apple';

/**
 * What a provider's page hands back. The code works once, soon, and only with the state that the client made
 * up when it began this login.
 */
export interface SocialCredential {
  provider: SocialProvider;
  code: string;
  state: string;
}

/** What a phone's own sign-in hands back, with the provider's id of the person. */
export interface PhoneCredential {
  provider: SocialProvider;
  accessToken: string;
  /** In seconds, where the provider tells. */
  expiresIn?: number;
  userId: string;
  /** Apple tells the name to the phone alone, at the first sign-in. */
  firstName?: string;
  lastName?: string;
}

/** A password as it travels: nobody who reads the message can tell it. The digest is in hexadecimal digits. */
export interface HashedPassword {
  digest: string;
  algorithm: 'sha-256';
}

/** The ways to prove who one is. The first two are the protocol's own. */
export type Credentials =
  | { resume: string }
  | { user: { email: string }; password: HashedPassword }
  /** A one-time login token of the user that the selector names. */
  | { selector: { id: string }; token: string }
  | { social: SocialCredential | PhoneCredential }
  /** An administrator signs in as another user; the own login stays valid to return to. */
  | { impersonate: string };

export interface Login {
  /** The user's. */
  id: string;
  /** Signs the user in again on the next connection. */
  token: string;
  tokenExpires: Date;
}

export interface AccountMethods {
  login(credentials: Credentials): Login;
  logout(): void;
}
