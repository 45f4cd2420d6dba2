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
    // On a busy machine, passwords and the programs that tests start may wait minutes for a processor.
    testTimeout: 300_000,
    hookTimeout: 300_000,
  },
});
