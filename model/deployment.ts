/**
 * The settings of one deployment. The page sets them as `runtimeConfiguration` before any script of the
 * client runs; where nothing is set (the local platform, unit tests) the defaults below hold.
 */
export interface RuntimeConfiguration {
  /** Base of every absolute address that is built from a site path; ends in "/". */
  ROOT_URL: string;
  ROOT_URL_PATH_PREFIX: string;
  /** Origin of the platform server that answers on "/websocket". */
  DDP_DEFAULT_CONNECTION_URL: string;
  NODE_ENV: 'production' | 'development';
  appId?: string;
  gitCommitHash?: string;
  httpProxyPort?: number;
  PUBLIC_SETTINGS: PublicSettings;
}

/** A service without its key here is off. */
export interface PublicSettings {
  /** What the phone app asks of Facebook. */
  facebook?: { permissions: string[] };
  /** For whom the phone app lets Google vouch: the platform's own client there. */
  googleClientId?: string;
  /** Base of the media delivery network (pictures, icons). */
  mediaBaseUrl?: string;
  /** Base of the videos that patients have just uploaded. */
  videosBaseUrl?: string;
  /** Base of the document storage. */
  storageBaseUrl?: string;
  surveysBaseUrl?: string;
  /** Origin of the public web site, used in canonical links. */
  publicSiteOrigin?: string;
  productionHost?: string;
  sandboxHost?: string;
  stagingHost?: string;
  /** The company behind the platform, as invoices name it. */
  operator?: Operator;
  generalEmail?: string;
  supportEmail?: string;
  supportPhone?: string;
  ambassadorContactEmail?: string;
  /** Videos that explain the practice page to doctors. */
  practiceTutorialUrl?: string;
  practiceExamplesUrl?: string;
  /** The two tools that doctors may make PDF documents with. */
  camScannerUrl?: string;
  pdf24ToolsUrl?: string;
  /** The player of the video that introduces doctors to the platform. */
  doctorsIntroVideoUrl?: string;
  /** The video-call provider's client, and the base of its rooms' addresses, which ends in "/". */
  videoCallClientUrl?: string;
  videoCallRoomsUrl?: string;
  /** The card processor's own site. */
  cardProcessorUrl?: string;
  googleAnalyticsId?: string;
  googleAdsId?: string;
  googleAdsConversionLabel?: string;
  metaPixelId?: string;
  segmentWriteKey?: string;
  /** Web push accounts, keyed by the host of the page. */
  oneSignalWeb?: Record<string, { appId: string; safariWebId: string }>;
  oneSignalPhoneAppId?: string;
  growthBookApiHost?: string;
  /** Address of the service's library for browsers. */
  growthBookScript?: string;
  growthBookClientKeys?: { DEV?: string; PRODUCTION?: string; STAGING?: string };
}

export interface Operator {
  name: string;
  address: string;
  /** The tax identification number, digits only. */
  taxId: string;
  /** The number in the trade register. */
  tradeRegister: string;
}

const page = globalThis as {
  location?: { origin: string; hostname: string };
  navigator?: { userAgent?: string };
  /** The phone bridge. */
  cordova?: unknown;
  runtimeConfiguration?: Partial<RuntimeConfiguration>;
};
const origin = page.location?.origin ?? 'http://localhost:3000';

/**
 * On Android "localhost" is the device itself; its emulator finds the machine that it runs on at 10.0.2.2.
 * A page that a browser got from localhost has its server there.
 */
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

/** An absolute address on the platform's own origin. */
export const absoluteUrl = (path: string): string => runtimeConfiguration.ROOT_URL + path.replace(/^\//, '');

/** An absolute address on the public web site. */
export const publicSiteUrl = (path: string): string =>
  new URL(path, publicSettings.publicSiteOrigin ?? runtimeConfiguration.ROOT_URL).href;

/** Bases of addresses, without a trailing slash: of pictures and icons, of documents, of surveys. */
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

/** Where doctors write to the platform. */
export const GENERAL_EMAIL = publicSettings.generalEmail ?? 'office@kelvora.example';

/** Where users write and call for help. No area has the default's code, so nobody has this number. */
export const SUPPORT_EMAIL = publicSettings.supportEmail ?? 'contact@kelvora.example';
export const SUPPORT_PHONE = publicSettings.supportPhone ?? '0300 000 000';

/** The host of the configured root address, which may differ from the one in the address bar. */
export const getHostname = (): string => new URL(runtimeConfiguration.ROOT_URL).hostname;

export const isProd = (): boolean => getHostname() === publicSettings.productionHost;
export const isSandbox = (): boolean => getHostname() === publicSettings.sandboxHost;
export const isStg = (): boolean => getHostname() === publicSettings.stagingHost;
export const isDev = (): boolean => getHostname() === 'localhost';

/** Null where the feature-flag service is off. */
export function getFeatureFlagClientKey(): string | null {
  const keys = publicSettings.growthBookClientKeys;
  if (isProd()) return keys?.PRODUCTION ?? null;
  if (isStg()) return keys?.STAGING ?? null;
  if (isDev()) return keys?.DEV ?? null;
  return null;
}
