import type { PhoneCredential, SocialCredential, SocialProvider } from '@model/contract/accounts';
import { PlatformError } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { safeSessionStorage } from './browser-storage';
import { cordovaReady } from './cordova';

export interface SocialLoginRequest {
  requestPermissions: readonly string[];
  /** The provider's page takes this page's place and sends the browser back to here. Otherwise it is a popup. */
  redirectUrl?: string;
}

const platformUrl = new URL(runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);

const cancelled = () =>
  new PlatformError('login-cancelled', 'Autentificarea a fost întreruptă. Încearcă din nou.');
const blocked = () =>
  new PlatformError('popup-blocked', 'Browserul a blocat fereastra de autentificare. Încearcă din nou.');

/** Under this key the tab remembers a login for which it left the client. */
const begun = (state: string) => `social-login ${state}`;

/** Asks a provider's page who the user is. If this page is left for it, the next one takes the answer. */
export async function askProvider(
  provider: SocialProvider,
  { requestPermissions, redirectUrl }: SocialLoginRequest,
): Promise<SocialCredential | PhoneCredential> {
  if (window.cordova) {
    const { nativeSignIn } = await import('./native-sign-in');
    const credential = await nativeSignIn(provider, requestPermissions).catch(() =>
      Promise.reject(cancelled()),
    );
    if (credential) return credential;
  }
  const state = crypto.randomUUID();
  const page = new URL(`social-login/${provider}`, platformUrl);
  page.searchParams.set('state', state);
  page.searchParams.set('requestPermissions', requestPermissions.join());
  if (window.cordova) return askInAppBrowser(page, provider, state);
  if (!redirectUrl) return askPopup(page, provider, state);

  page.searchParams.set('redirectUrl', redirectUrl);
  safeSessionStorage.set(begun(state), provider);
  location.assign(page);
  // Whoever goes back instead may find this page as it was left.
  return new Promise((_, reject) =>
    addEventListener('pageshow', ({ persisted }) => persisted && reject(cancelled())),
  );
}

/** The phone app has no popups: its browser is closed on the way back from the provider. */
async function askInAppBrowser(
  page: URL,
  provider: SocialProvider,
  state: string,
): Promise<SocialCredential> {
  const { InAppBrowser } = await cordovaReady();
  page.searchParams.set('redirectUrl', platformUrl.href);
  const browser = InAppBrowser.open(page.href, '_blank', 'location=yes');
  return new Promise((resolve, reject) => {
    browser.addEventListener('loadstart', ({ url }) => {
      const { origin, hash } = new URL(url);
      const answer = new URLSearchParams(hash.slice(1));
      if (origin !== platformUrl.origin || answer.get('state') !== state) return;
      const code = answer.get('code');
      if (code) resolve({ provider, code, state });
      browser.close();
    });
    // Nothing has come by now, or the answer stands.
    browser.addEventListener('exit', () => reject(cancelled()));
  });
}

function askPopup(page: URL, provider: SocialProvider, state: string): Promise<SocialCredential> {
  const popup = open(page, '_blank', 'popup,width=480,height=640');
  if (!popup) return Promise.reject(blocked());
  return new Promise((resolve, reject) => {
    const takeAnswer = ({ source, origin, data }: MessageEvent<{ code: string; state: string }>) => {
      if (source !== popup || origin !== platformUrl.origin || data.state !== state) return;
      resolve({ provider, code: data.code, state });
    };
    addEventListener('message', takeAnswer);
    const watch = setInterval(() => {
      if (!popup.closed) return;
      clearInterval(watch);
      // The answer of a popup that closed itself may still be on its way.
      setTimeout(() => {
        removeEventListener('message', takeAnswer);
        reject(cancelled());
      }, 300);
    }, 300);
  });
}

/**
 * The answer of a provider's page that has just sent the browser back here, if that is what happened. Throws when
 * the user gave up there.
 */
export function takeRedirectAnswer(): SocialCredential | undefined {
  const answer = new URLSearchParams(location.hash.slice(1));
  const [code, state] = [answer.get('code'), answer.get('state')];
  if (!state) return undefined;
  history.replaceState(history.state, '', location.pathname + location.search);
  // The answer to a login that did not begin in this tab would sign in as somebody else.
  const provider = safeSessionStorage.get(begun(state)) as SocialProvider | null;
  safeSessionStorage.remove(begun(state));
  if (!provider) return undefined;
  if (!code) throw cancelled();
  return { provider, code, state };
}
