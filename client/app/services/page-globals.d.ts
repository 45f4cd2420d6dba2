/** Globals of external scripts and of the phone app, which may not be loaded. */
declare global {
  // Merges with the browser's own `Window` type. The exports below make this a module, so without
  // `declare global` the interface would stay local to it. All members are optional, so code that
  // uses one must handle its absence, as in `window.gtag?.(...)`.
  interface Window {
    analytics?: ProductAnalytics;
    gtag?(command: string, ...details: unknown[]): void;
    dataLayer?: unknown[];
    /**
     * Needs two checks, since `getAll` can be missing even when `ga` exists. The list it returns
     * can also be empty.
     */
    ga?: { getAll?(): { get(field: 'clientId'): string }[] };
    fbq?(command: string, ...details: unknown[]): void;
    _fbq?: unknown;
    OneSignal?: WebPush;
    growthbook?: { GrowthBook: new (options: FeatureFlagClientOptions) => FeatureFlagClient };
    Daily?: CallClient;

    /** Exists only in the phone app. */
    cordova?: PhoneBridge;
    /**
     * Not the same object as `cordova.plugins`, which is typed separately below.
     * `plugins.OneSignal` is the phone's push client, while `window.OneSignal` is the browser's.
     */
    plugins?: { OneSignal?: PhonePush; googleplus?: PhoneGoogleSignIn };
    facebookConnectPlugin?: PhoneFacebookSignIn;
    /** The browser's `beforeinstallprompt` event, saved for the screen that offers to install the app. */
    installPrompt?: InstallPrompt;
  }
}

export interface ProductAnalytics {
  identify(userId: string, traits?: object, options?: { context: object }): void;
  track(event: string, properties: object, options?: { context: object }): void;
  /** Forgets the identified user. */
  reset(): void;
  ready(callback: () => void): void;
  user(): { anonymousId(): string };
}

/**
 * What both push clients share, so that code can tag a user without knowing which client it has.
 * `sendTags` needs both tags at once, but `deleteTags` also accepts one alone.
 */
export interface PushTagger {
  sendTags(tags: Record<'userId' | 'role', string>): void;
  deleteTags(names: ('userId' | 'role')[]): void;
}

export interface WebPush extends PushTagger {
  /**
   * Takes a function instead of a value, so that the calls inside it run only when the library
   * carries it out.
   */
  push(command: () => void): void;
  init(options: { appId: string; safari_web_id: string; notifyButton: { enable: boolean } }): void;
  /** Subscribes this browser. Call it once the user has allowed notifications. */
  registerForPushNotifications(): void;
}

export interface CallClient {
  createFrame(container: HTMLElement, options: { showLeaveButton: boolean }): CallFrame;
}

export interface CallFrame {
  on(event: 'joined-meeting' | 'left-meeting' | 'error', handler: () => void): void;
  join(room: { url: string }): Promise<unknown>;
  iframe(): HTMLIFrameElement;
  destroy(): Promise<void>;
}

export interface FeatureFlagClientOptions {
  apiHost: string;
  clientKey: string;
  enableDevMode: boolean;
  trackingCallback(experiment: { key: string }, result: { key: string }): void;
}

export interface FeatureFlagClient {
  /**
   * `id` may be left out but `deviceId` may not, so a visitor without a known user can still be
   * described.
   */
  setAttributes(attributes: { id?: string; deviceId: string }): void;
  refreshFeatures(): Promise<void>;
}

export interface InAppBrowser {
  addEventListener(event: 'loadstart' | 'exit', handler: (event: { url: string }) => void): void;
  close(): void;
}

export interface PhoneBridge {
  platformId: string;
  fireWindowEvent(type: string): void;
  InAppBrowser: { open(address: string, target: string, options?: string): InAppBrowser };
  /** Undefined until the `deviceready` event. */
  plugins?: {
    notification: { badge: { set(count: number): void; clear(): void } };
    permissions: PhonePermissions;
    SignInWithApple?: PhoneAppleSignIn;
    AppReview?: { requestReview(): Promise<void>; openStoreScreen(): Promise<void> };
  };
}

export interface PhonePush extends PushTagger {
  setAppId(id: string): void;
  promptForPushNotificationsWithUserResponse(): void;
  setNotificationWillShowInForegroundHandler(handler: () => void): void;
  setNotificationOpenedHandler(handler: () => void): void;
}

export interface PhoneFacebookSignIn {
  login(
    permissions: readonly string[],
    success: (answer: {
      /**
       * Convert `expiresIn` to a number before calculating with it: as a string, `'3600' + 60`
       * gives `'360060'` instead of 3660.
       */
      authResponse: { accessToken: string; expiresIn: number | string; userID: string };
    }) => void,
    failure: (error: unknown) => void,
  ): void;
}

export interface PhoneGoogleSignIn {
  login(
    options: { scopes: string; webClientId: string },
    success: (answer: { idToken: string; userId: string }) => void,
    failure: (error: unknown) => void,
  ): void;
  logout(): void;
}

export interface PhoneAppleSignIn {
  signin(
    options: { requestedScopes: number[] },
    success: (answer: {
      identityToken: string;
      user: string;
      /**
       * Apple sends the name only when the user first authorises the app, so later sign-ins must
       * work without it.
       */
      fullName?: { givenName?: string; familyName?: string };
    }) => void,
    failure: (error: unknown) => void,
  ): void;
}

/**
 * A refusal also arrives here, as `hasPermission: false`. Being called is therefore no proof that
 * the permission was granted.
 */
type PermissionAnswer = (answer: { hasPermission: boolean }) => void;

export interface PhonePermissions {
  CAMERA: string;
  RECORD_AUDIO: string;
  MODIFY_AUDIO_SETTINGS: string;
  checkPermission(permission: string, answer: PermissionAnswer, failure: () => void): void;
  /**
   * Takes a list, unlike `checkPermission`, but still gives a single `hasPermission` for the whole
   * request.
   */
  requestPermissions(permissions: string[], answer: PermissionAnswer, failure: () => void): void;
}

export interface InstallPrompt extends Event {
  /**
   * Browsers accept this only in response to a user's action, such as a click, and show the prompt
   * only once per event.
   */
  prompt(): Promise<void>;
  userChoice: Promise<unknown>;
}
