import { defineConfig } from 'vitest/config';

/** The tests of the shared model and of the local platform; the client's own run through `ng test`. */
export default defineConfig({
  resolve: { alias: { '@model': new URL('./model', import.meta.url).pathname } },
  test: {
    include: ['model/**/*.test.ts', 'platform/**/*.test.ts', 'scripts/**/*.test.ts'],
    // All files of a process share what they import; each puts back what it changed.
    isolate: false,
    unstubEnvs: true,
    unstubGlobals: true,
    restoreMocks: true,
    // Passwords take their time, and on a busy machine much more of it.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
