import type { PhoneCredential, SocialProvider } from '@model/contract/accounts';
import { publicSettings } from '@model/deployment';
import { safeLocalStorage } from './browser-storage';
import { cordovaReady } from './cordova';

/** How long an answer may take after the phone's own sign-in has gone from sight, in milliseconds. */
const PLUGIN_TIMEOUT_MS = 3000;

/** Apple tells a name once, and the sign-up may be finished another day. */
function rememberedName(userId: string, name?: { givenName?: string; familyName?: string }) {
  const key = `apple-name ${userId}`;
  if (name?.givenName)
    safeLocalStorage.set(key, JSON.stringify({ firstName: name.givenName, lastName: name.familyName }));
  return JSON.parse(safeLocalStorage.get(key) ?? '{}') as Pick<PhoneCredential, 'firstName' | 'lastName'>;
}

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
              resolve({ accessToken: identityToken, userId: user, ...rememberedName(user, fullName) }),
            reject,
          ),
        ))
    );
  },
};

/**
 * Nobody can touch the page under the phone's own sign-in: who does has come back, maybe without an answer. What comes at
 * once is a second tap, before it has opened.
 */
const pageIsTouched = () =>
  new Promise<never>((_, reject) =>
    setTimeout(
      () =>
        document.addEventListener('pointerdown', () => setTimeout(reject, PLUGIN_TIMEOUT_MS), { once: true }),
      PLUGIN_TIMEOUT_MS,
    ),
  );

/** Undefined where the phone can't sign in with the provider by itself. Rejects when the user gives up. */
export async function nativeSignIn(
  provider: SocialProvider,
  permissions: readonly string[],
): Promise<PhoneCredential | undefined> {
  const signIn = cordovaReady().then(() => signIns[provider]()?.(permissions));
  const credential = await Promise.race([signIn, pageIsTouched()]);
  return credential && { provider, ...credential };
}
