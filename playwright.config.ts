import { defineConfig, devices } from '@playwright/test';
import { findChromium } from './scripts/chromium.mjs';

/** Browser tests against the built client. Each test runs a local platform of its own (see e2e/fixtures). */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  // Each keeps about one processor busy.
  workers: '100%',
  // A busy machine may take forty times as long: what goes wrong is told by expectations, much earlier.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  // A machine under load may miss a moment. The report names such a test as flaky.
  retries: 1,
  reporter: process.env.CI ? 'dot' : 'list',
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1280, height: 720 },
    locale: 'ro-RO',
    timezoneId: 'Europe/Bucharest',
    // Each test begins with an empty browser, but with its process and the client's files in place: that halves the work.
    reuseContext: true,
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        '--disable-quic',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        // A test's pages live for seconds: scripts run as they are read, and few processes share the work.
        '--js-flags=--single-threaded,--no-opt,--no-maglev,--no-sparkplug',
        '--enable-features=NetworkServiceInProcess2',
        '--disable-gpu',
        '--in-process-gpu',
      ],
    },
  },
});
