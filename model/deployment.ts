export interface RuntimeConfiguration {
  /** The base URL of the site, ending in "/". */
  ROOT_URL: string;
  ROOT_URL_PATH_PREFIX: string;
  /** The base URL of the server, ending in "/". */
  DDP_DEFAULT_CONNECTION_URL: string;
  NODE_ENV: 'production' | 'development';
  appId?: string;
  gitCommitHash?: string;
  httpProxyPort?: number;
  PUBLIC_SETTINGS: PublicSettings;
}

export interface PublicSettings {
  facebook?: { permissions: string[] };
  googleClientId?: string;
  /** The base URL for pictures and icons. */
  mediaBaseUrl?: string;
  videosBaseUrl?: string;
  /** The base URL of blank contracts for doctors. */
  storageBaseUrl?: string;
  surveysBaseUrl?: string;
  publicSiteOrigin?: string;
  productionHost?: string;
  sandboxHost?: string;
  stagingHost?: string;
  operator?: Operator;
  generalEmail?: string;
  supportEmail?: string;
  supportPhone?: string;
  ambassadorContactEmail?: string;
  practiceTutorialUrl?: string;
  practiceExamplesUrl?: string;
  camScannerUrl?: string;
  pdf24ToolsUrl?: string;
  doctorsIntroVideoUrl?: string;
  /** The video-call provider's script, and the base URL of its rooms, ending in "/". */
  videoCallClientUrl?: string;
  videoCallRoomsUrl?: string;
  cardProcessorUrl?: string;
  googleAnalyticsId?: string;
  googleAdsId?: string;
  googleAdsConversionLabel?: string;
  metaPixelId?: string;
  segmentWriteKey?: string;
  /** Accounts for web push notifications. The keys are host names of the site. */
  oneSignalWeb?: Record<string, { appId: string; safariWebId: string }>;
  oneSignalPhoneAppId?: string;
  growthBookApiHost?: string;
  growthBookScript?: string;
  growthBookClientKeys?: { DEV?: string; PRODUCTION?: string; STAGING?: string };
}

export interface Operator {
  name: string;
  address: string;
  /** The tax identification number, digits only. */
  taxId: string;
  tradeRegister: string;
}

const page = globalThis as {
  location?: { origin: string; hostname: string };
  navigator?: { userAgent?: string };
  /** Defined only in the phone app. */
  cordova?: unknown;
  runtimeConfiguration?: Partial<RuntimeConfiguration>;
};
const origin = page.location?.origin ?? 'http://localhost:3000';

/** In the Android emulator, "localhost" is the emulated phone, and 10.0.2.2 the computer that runs the emulator. */
const isServerBesideEmulator =
  /android/i.test(page.navigator?.userAgent ?? '') &&
  !page.runtimeConfiguration?.httpProxyPort &&
  (!!page.cordova || page.location?.hostname !== 'localhost');
const reachable = (address = `${origin}/`): string =>
  isServerBesideEmulator ? address.replace(/localhost/i, '10.0.2.2') : address;

export const runtimeConfiguration: RuntimeConfiguration = {
  ROOT_URL_PATH_PREFIX: '',
  NODE_ENV: 'development',
  PUBLIC_SETTINGS: {},
  ...page.runtimeConfiguration,
  ROOT_URL: reachable(page.runtimeConfiguration?.ROOT_URL),
  DDP_DEFAULT_CONNECTION_URL: reachable(page.runtimeConfiguration?.DDP_DEFAULT_CONNECTION_URL),
};

export const publicSettings = runtimeConfiguration.PUBLIC_SETTINGS;

export const absoluteUrl = (path: string): string => runtimeConfiguration.ROOT_URL + path.replace(/^\//, '');

export const publicSiteUrl = (path: string): string =>
  new URL(path, publicSettings.publicSiteOrigin ?? runtimeConfiguration.ROOT_URL).href;

/** Base URLs without a trailing slash. */
export const AWS_CLOUDFRONT_BASE_URL = publicSettings.mediaBaseUrl ?? absoluteUrl('cdn');
export const VIDEOS_BASE_URL = publicSettings.videosBaseUrl ?? absoluteUrl('media');
export const AWS_STORAGE_BASE_URL = publicSettings.storageBaseUrl ?? absoluteUrl('storage');
export const SURVEYS_BASE_URL = publicSettings.surveysBaseUrl ?? absoluteUrl('surveys');

export const VIDEO_CALL_CLIENT_URL = publicSettings.videoCallClientUrl ?? absoluteUrl('video-call/client.js');
export const DAILY_CO_API_URL = publicSettings.videoCallRoomsUrl ?? absoluteUrl('video-call/rooms/');

export const OPERATOR: Operator = publicSettings.operator ?? {
  name: 'Kelvora Demo SRL',
  address: 'Strada Exemplului 1, București',
  taxId: '00000000',
  tradeRegister: 'J40/0000/2020',
};

export const GENERAL_EMAIL = publicSettings.generalEmail ?? 'office@kelvora.example';

export const SUPPORT_EMAIL = publicSettings.supportEmail ?? 'contact@kelvora.example';
/** The default number belongs to nobody. */
export const SUPPORT_PHONE = publicSettings.supportPhone ?? '0300 000 000';

/** Returns the host name of `ROOT_URL`, which may differ from the host name of the open page. */
export const getHostname = (): string => new URL(runtimeConfiguration.ROOT_URL).hostname;

export const isProd = (): boolean => getHostname() === publicSettings.productionHost;
export const isSandbox = (): boolean => getHostname() === publicSettings.sandboxHost;
export const isStg = (): boolean => getHostname() === publicSettings.stagingHost;
export const isDev = (): boolean => getHostname() === 'localhost';

export function getFeatureFlagClientKey(): string | null {
  const keys = publicSettings.growthBookClientKeys;
  if (isProd()) return keys?.PRODUCTION ?? null;
  if (isStg()) return keys?.STAGING ?? null;
  if (isDev()) return keys?.DEV ?? null;
  return null;
}
