import type { PhoneCredential, SocialProvider } from '@model/contract/accounts';
import { publicSettings } from '@model/deployment';
import { phoneIsReady } from './phone';

type SignIn = (permissions: readonly string[]) => Promise<Omit<PhoneCredential, 'provider'>>;

/** The phone's own sign-ins, as far as its plug-ins are there. */
const signIns: Record<SocialProvider, () => SignIn | undefined> = {
  facebook() {
    const plugin = window.facebookConnectPlugin;
    return (
      plugin &&
      ((permissions) =>
        new Promise((resolve, reject) => {
          const asked = publicSettings.facebook?.permissions ?? permissions;
          plugin.login(
            asked,
            ({ authResponse: { accessToken, expiresIn, userID } }) =>
              resolve({ accessToken, expiresIn: Number(expiresIn), userId: userID }),
            reject,
          );
        }))
    );
  },
  google() {
    const plugin = window.plugins?.googleplus;
    // Without the id of the platform's own client there is no token that the platform could check.
    const webClientId = publicSettings.googleClientId;
    return plugin && webClientId
      ? (permissions) =>
          new Promise((resolve, reject) =>
            plugin.login(
              { scopes: permissions.join(' '), webClientId },
              ({ idToken, userId }) => resolve({ accessToken: idToken, userId }),
              reject,
            ),
          )
      : undefined;
  },
  apple() {
    const { platformId, plugins } = window.cordova!;
    // It is there on every phone, and works on Apple's own.
    const plugin = platformId === 'ios' ? plugins?.SignInWithApple : undefined;
    return (
      plugin &&
      (() =>
        new Promise((resolve, reject) =>
          plugin.signin(
            // Name and e-mail address.
            { requestedScopes: [0, 1] },
            ({ identityToken, user, fullName }) =>
              resolve({
                accessToken: identityToken,
                userId: user,
                firstName: fullName?.givenName,
                lastName: fullName?.familyName,
              }),
            reject,
          ),
        ))
    );
  },
};

/** Undefined where the phone can't sign in with the provider by itself. Rejects when the user gives up. */
export async function askPhone(
  provider: SocialProvider,
  permissions: readonly string[],
): Promise<PhoneCredential | undefined> {
  await phoneIsReady();
  const credential = await signIns[provider]()?.(permissions);
  return credential && { provider, ...credential };
}
