// Everything that reads the code without running it.
import { runSideBySide } from './run.mjs';

/** What was found right is read again once its text has changed. */
const remember = ['--cache', '--cache-strategy', 'content'];

await runSideBySide(
  ['npx', 'prettier', '--check', '--log-level', 'warn', '.', ...remember],
  [
    'npx',
    'eslint',
    '.',
    '--max-warnings',
    '0',
    ...remember,
    '--cache-location',
    'node_modules/.cache/eslint/',
  ],
  ['npx', 'tsc', '-p', 'tsconfig.json'],
  ['npx', 'ngc', '-p', 'tsconfig.app.json', '--noEmit'],
  ['npx', 'tsx', 'scripts/check-texts.ts'],
);
