// Runs all static checks: format, lint, types and translations.
import { runSideBySide } from './run.mjs';

/**
 * Comparing contents instead of modification times keeps the caches useful after a fresh checkout.
 * Prettier and ESLint both accept these options, so they share the list.
 */
const cacheOptions = ['--cache', '--cache-strategy', 'content'];

await runSideBySide(
  ['npx', 'prettier', '--check', '--log-level', 'warn', '.', ...cacheOptions],
  [
    'npx',
    'eslint',
    '.',
    '--max-warnings',
    '0',
    ...cacheOptions,
    '--cache-location',
    'node_modules/.cache/eslint/',
  ],
  ['npx', 'tsc', '-p', 'tsconfig.json'],
  ['npx', 'ngc', '-p', 'tsconfig.app.json', '--noEmit'],
  ['npx', 'tsx', 'scripts/check-texts.ts'],
);
