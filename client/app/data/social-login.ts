import type { PhoneCredential, SocialCredential, SocialProvider } from '@model/contract/accounts';
import { PlatformError } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { safeSessionStorage } from './browser-storage';

export interface SocialLoginRequest {
  requestPermissions: readonly string[];
  /** The URL to return to after the login at the provider. Without this URL, browsers open a popup. */
  redirectUrl?: string;
}

/** After this time on the same page, the login counts as cancelled: browsers don't report a stopped navigation. */
const REDIRECT_TIMEOUT_MS = 20_000;

const platformUrl = new URL(runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);

const cancelled = () =>
  new PlatformError('login-cancelled', 'Autentificarea a fost întreruptă. Încearcă din nou.');
const blocked = () =>
  new PlatformError('popup-blocked', 'Browserul a blocat fereastra de autentificare. Încearcă din nou.');

const storageKey = (state: string) => `social-login ${state}`;

/** Asks a provider, such as Google, to identify the user. With a redirect, `takeRedirectAnswer` gets the result. */
export async function askProvider(
  provider: SocialProvider,
  { requestPermissions, redirectUrl }: SocialLoginRequest,
): Promise<SocialCredential | PhoneCredential> {
  const state = crypto.randomUUID();
  const page = new URL(`social-login/${provider}`, platformUrl);
  page.searchParams.set('state', state);
  page.searchParams.set('requestPermissions', requestPermissions.join());
  if (window.cordova) {
    const { nativeSignIn } = await import('./native-sign-in');
    return nativeSignIn(provider, requestPermissions, page).catch(() => Promise.reject(cancelled()));
  }
  if (!redirectUrl) return askPopup(page, provider, state);

  page.searchParams.set('redirectUrl', redirectUrl);
  safeSessionStorage.set(storageKey(state), provider);
  location.assign(page);
  return new Promise((_, reject) => {
    // Browsers may restore this page from their cache if the user comes back without logging in.
    addEventListener('pageshow', ({ persisted }) => persisted && reject(cancelled()));
    setTimeout(() => reject(cancelled()), REDIRECT_TIMEOUT_MS);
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
      // The popup may have closed itself after sending a message: wait for the message.
      setTimeout(() => {
        removeEventListener('message', takeAnswer);
        reject(cancelled());
      }, 300);
    }, 300);
  });
}

export function takeRedirectAnswer(): SocialCredential | undefined {
  const answer = new URLSearchParams(location.hash.slice(1));
  const [code, state] = [answer.get('code'), answer.get('state')];
  if (!state) return undefined;
  history.replaceState(history.state, '', location.pathname + location.search);
  // Ignore logins that weren't started in this tab: a malicious link could log in another user.
  const provider = safeSessionStorage.get(storageKey(state)) as SocialProvider | null;
  safeSessionStorage.remove(storageKey(state));
  if (!provider) return undefined;
  if (!code) throw cancelled();
  return { provider, code, state };
}
