import { defineConfig } from 'vitest/config';

/** For the client's unit tests, which can be slow. */
export default defineConfig({
  test: {
    // The default URL of jsdom has port 3000, where a local platform may be running.
    environmentOptions: { jsdom: { url: 'http://localhost:1/' } },
    // Newer versions of Node.js have a `localStorage` of their own, which hides that of jsdom.
    execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
    silent: 'passed-only',
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
