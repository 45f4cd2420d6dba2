import { defineConfig } from 'vitest/config';

/** For the client's unit tests, which can be slow. */
export default defineConfig({ test: { testTimeout: 60_000, hookTimeout: 60_000 } });
