import type { PhoneCredential, SocialCredential, SocialProvider } from '@model/contract/accounts';
import { publicSettings, runtimeConfiguration } from '@model/deployment';
import { safeLocalStorage } from './browser-storage';
import { cordovaReady } from './cordova';

const PLUGIN_TIMEOUT_MS = 3000;

/** Stores the user's name, because Apple sends the name only on the first sign-in. */
function rememberedName(userId: string, name?: { givenName?: string; familyName?: string }) {
  const key = `apple-name ${userId}`;
  if (name?.givenName)
    safeLocalStorage.set(key, JSON.stringify({ firstName: name.givenName, lastName: name.familyName }));
  return JSON.parse(safeLocalStorage.get(key) ?? '{}') as Pick<PhoneCredential, 'firstName' | 'lastName'>;
}

type SignIn = (permissions: readonly string[]) => Promise<Omit<PhoneCredential, 'provider'>>;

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
    // Without this id, the plugin returns no token that the server can check.
    const webClientId = publicSettings.googleClientId;
    return plugin && webClientId
      ? (permissions) =>
          new Promise((resolve, reject) =>
            plugin.login(
              { scopes: permissions.join(' '), webClientId },
              ({ idToken, userId }) => {
                // Otherwise the next Google login would use this account again, without asking.
                plugin.logout();
                resolve({ accessToken: idToken, userId });
              },
              reject,
            ),
          )
      : undefined;
  },
  apple() {
    const { platformId, plugins } = window.cordova!;
    const plugin = platformId === 'ios' ? plugins?.SignInWithApple : undefined;
    return (
      plugin &&
      (() =>
        new Promise((resolve, reject) =>
          plugin.signin(
            // The codes request the name and the e-mail address.
            { requestedScopes: [0, 1] },
            ({ identityToken, user, fullName }) =>
              resolve({ accessToken: identityToken, userId: user, ...rememberedName(user, fullName) }),
            reject,
          ),
        ))
    );
  },
};

const rejectAfterTouch = () =>
  new Promise<never>((_, reject) =>
    setTimeout(
      () =>
        document.addEventListener('pointerdown', () => setTimeout(reject, PLUGIN_TIMEOUT_MS), { once: true }),
      PLUGIN_TIMEOUT_MS,
    ),
  );

/** Opens the provider's page in the in-app browser, because the phone app has no popups. */
async function askInAppBrowser(provider: SocialProvider, page: URL): Promise<SocialCredential> {
  const { InAppBrowser } = await cordovaReady();
  const state = page.searchParams.get('state')!;
  page.searchParams.set('redirectUrl', runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);
  const browser = InAppBrowser.open(page.href, '_blank', 'location=yes');
  return new Promise((resolve, reject) => {
    browser.addEventListener('loadstart', ({ url }) => {
      const { origin, hash } = new URL(url);
      const answer = new URLSearchParams(hash.slice(1));
      if (origin !== page.origin || answer.get('state') !== state) return;
      const code = answer.get('code');
      if (code) resolve({ provider, code, state });
      browser.close();
    });
    browser.addEventListener('exit', reject);
  });
}

/** Signs in through the phone's own screen or, if this isn't possible, through the provider's page. */
export async function nativeSignIn(
  provider: SocialProvider,
  permissions: readonly string[],
  page: URL,
): Promise<PhoneCredential | SocialCredential> {
  const signIn = cordovaReady().then(() => signIns[provider]()?.(permissions));
  const credential = await Promise.race([signIn, rejectAfterTouch()]);
  return credential ? { provider, ...credential } : askInAppBrowser(provider, page);
}
