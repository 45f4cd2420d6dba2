export type SocialProvider = 'facebook' | 'google' | 'apple';

/** The result of a provider's login page. The code works only once, and only with this `state`. */
export interface SocialCredential {
  provider: SocialProvider;
  code: string;
  state: string;
}

/** The result of a social login in the phone app. `userId` is the user's id at the provider. */
export interface PhoneCredential {
  provider: SocialProvider;
  accessToken: string;
  /** Seconds. */
  expiresIn?: number;
  userId: string;
  firstName?: string;
  lastName?: string;
}

/** The digest is hexadecimal. */
export interface HashedPassword {
  digest: string;
  algorithm: 'sha-256';
}

export type Credentials =
  | { resume: string }
  | { user: { email: string }; password: HashedPassword }
  | { selector: { id: string }; token: string }
  | { social: SocialCredential | PhoneCredential }
  /** The id of the user whom an administrator impersonates. */
  | { impersonate: string };

export interface Login {
  id: string;
  token: string;
  tokenExpires: Date;
}

export interface AccountMethods {
  login(credentials: Credentials): Login;
  logout(): void;
}
