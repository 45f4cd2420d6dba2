import { defineConfig } from 'vitest/config';

/** For the client's unit tests, which can be slow. */
export default defineConfig({
  test: {
    // The default URL of jsdom has port 3000, where a local platform may be running.
    environmentOptions: { jsdom: { url: 'http://localhost:1/' } },
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
