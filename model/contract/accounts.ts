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

/** The ways to prove who one is. */
export type Credentials =
  | { resume: string }
  | { email: string; password: string }
  /** A one-time login token of the user that the selector names. */
  | { selector: { id: string }; token: string }
  | { social: SocialCredential }
  /** An administrator signs in as another user; the own login stays valid to return to. */
  | { impersonate: string };

export interface Login {
  userId: string;
  /** Signs the user in again on the next connection. */
  token: string;
}

export interface AccountMethods {
  login(credentials: Credentials): Login;
  logout(): void;
}
