import { defineConfig } from 'vitest/config';

/** For the tests of the model, the platform and the scripts. */
export default defineConfig({
  test: {
    include: ['model/**/*.test.ts', 'platform/**/*.test.ts', 'scripts/**/*.test.ts'],
    // Test files share imported modules, so each file has to undo its changes.
    isolate: false,
    unstubEnvs: true,
    unstubGlobals: true,
    restoreMocks: true,
    // On a busy machine, a test may take minutes.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    expect: { poll: { timeout: 60_000 } },
  },
});
