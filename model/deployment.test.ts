/*
 * Tests how the host name selects the feature-flag key, and how localhost is replaced for the
 * Android emulator. The key is looked up at each call, so those cases just change the exported
 * configuration. The server address is computed while the module loads, so those cases stub the
 * globals first and then import a new copy.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getFeatureFlagClientKey, publicSettings, runtimeConfiguration } from './deployment';

const before = { ROOT_URL: runtimeConfiguration.ROOT_URL, settings: { ...publicSettings } };
afterEach(() => {
  runtimeConfiguration.ROOT_URL = before.ROOT_URL;
  Object.assign(publicSettings, before.settings);
});

// The last two hosts give null: one is the configured sandbox, which has no key, and the other
// matches no setting.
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
  ['the Android app in an emulator', '10.0.2.2', { userAgent: android, cordova: {} }],
  ['the Android app with a local proxy', 'localhost', { userAgent: android, cordova: {}, httpProxyPort: 1 }],
  ['an Android browser that loaded the page from localhost', 'localhost', { userAgent: android }],
  ['the iPhone app', 'localhost', { userAgent: 'iPhone', cordova: {} }],
])('during development, %s connects to the server at %s', async (_name, host, device: Device) => {
  const { userAgent, cordova, httpProxyPort } = device;
  vi.stubGlobal('navigator', { userAgent });
  vi.stubGlobal('location', { origin: 'http://localhost:12000', hostname: 'localhost' });
  vi.stubGlobal('cordova', cordova);
  // The upper-case host shows that the match ignores case, and the path that only the first
  // "localhost" is replaced.
  vi.stubGlobal('runtimeConfiguration', { ROOT_URL: 'http://LOCALHOST:3000/localhost', httpProxyPort });
  // Without this, the import would return the copy loaded at the top, whose address was computed
  // before the stubs.
  vi.resetModules();
  const { ROOT_URL } = (await import('./deployment')).runtimeConfiguration;
  expect(ROOT_URL).toBe(`http://${host.toUpperCase()}:3000/localhost`);
  vi.unstubAllGlobals();
});
interface Device {
  userAgent: string;
  cordova?: object;
  httpProxyPort?: number;
}
