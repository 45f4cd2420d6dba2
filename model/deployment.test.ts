import { afterEach, expect, test, vi } from 'vitest';
import { getFeatureFlagClientKey, publicSettings, runtimeConfiguration } from './deployment';

const before = { ROOT_URL: runtimeConfiguration.ROOT_URL, settings: { ...publicSettings } };
afterEach(() => {
  runtimeConfiguration.ROOT_URL = before.ROOT_URL;
  Object.assign(publicSettings, before.settings);
});

test.each([
  ['https://app.example.ro/', 'production key'],
  ['https://staging.example.ro/', 'staging key'],
  ['http://localhost:3000/', 'development key'],
  ['https://sandbox.example.ro/', null],
  ['https://elsewhere.example.ro/', null],
])('the feature-flag key for %s is %o', (root, key) => {
  runtimeConfiguration.ROOT_URL = root;
  Object.assign(publicSettings, {
    productionHost: 'app.example.ro',
    stagingHost: 'staging.example.ro',
    sandboxHost: 'sandbox.example.ro',
    growthBookClientKeys: { PRODUCTION: 'production key', STAGING: 'staging key', DEV: 'development key' },
  });
  expect(getFeatureFlagClientKey()).toBe(key);
});

const android = 'Mozilla/5.0 (Linux; Android 14; Pixel 8)';
test.each([
  ['the Android phone app', { userAgent: android, cordova: {} }, 'http://10.0.2.2:3000/localhost'],
  [
    'the Android phone app with a proxy port',
    { userAgent: android, cordova: {}, httpProxyPort: 1 },
    'http://LOCALHOST:3000/localhost',
  ],
  ['an Android browser on localhost', { userAgent: android }, 'http://LOCALHOST:3000/localhost'],
  ['the iPhone app', { userAgent: 'iPhone', cordova: {} }, 'http://LOCALHOST:3000/localhost'],
])(
  '%s uses a site URL that it can reach',
  async (_name, { userAgent, cordova, httpProxyPort }: Device, address) => {
    vi.stubGlobal('navigator', { userAgent });
    vi.stubGlobal('location', { origin: 'http://localhost:12000', hostname: 'localhost' });
    vi.stubGlobal('cordova', cordova);
    vi.stubGlobal('runtimeConfiguration', { ROOT_URL: 'http://LOCALHOST:3000/localhost', httpProxyPort });
    vi.resetModules();
    expect((await import('./deployment')).runtimeConfiguration.ROOT_URL).toBe(address);
    vi.unstubAllGlobals();
  },
);
interface Device {
  userAgent: string;
  cordova?: object;
  httpProxyPort?: number;
}
