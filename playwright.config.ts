import { availableParallelism } from 'node:os';
import { defineConfig, devices } from '@playwright/test';
import { findChromium } from './scripts/chromium.mjs';

/** Browser tests against the built client. */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  // Each worker keeps about one processor busy.
  workers: availableParallelism(),
  // On a busy machine, a test may take minutes.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  // On a busy machine, a test may fail once.
  retries: 1,
  reporter: process.env.CI ? 'dot' : 'list',
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1280, height: 720 },
    locale: 'ro-RO',
    timezoneId: 'Europe/Bucharest',
    // Saves the time to create a new browser context for each test.
    reuseContext: true,
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findChromium(),
      // Without a UTF-8 locale, Chromium can't open files whose path contains non-ASCII characters.
      env: { ...process.env, LC_ALL: 'C.UTF-8' },
      args: [
        '--disable-quic',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        // These options save processor time.
        '--js-flags=--single-threaded,--no-opt,--no-maglev,--no-sparkplug',
        '--enable-features=NetworkServiceInProcess2',
        '--disable-gpu',
        '--in-process-gpu',
      ],
    },
  },
});
