// Everything that reads the code without running it.
import { runSideBySide } from './run.mjs';

/** What was found right is read again once its text has changed. */
const remember = (name) => [
  '--cache',
  '--cache-strategy',
  'content',
  '--cache-location',
  `node_modules/.cache/${name}`,
];

await runSideBySide(
  ['npx', 'prettier', '--check', '--log-level', 'warn', '.', ...remember('prettier')],
  ['npx', 'eslint', '.', '--max-warnings', '0', ...remember('eslint')],
  ['npx', 'tsc', '-p', 'tsconfig.json'],
  ['npx', 'tsx', 'scripts/check-texts.ts'],
);
