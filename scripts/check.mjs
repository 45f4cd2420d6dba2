// Everything that reads the code without running it.
import { run } from './run.mjs';

await run('npx', 'prettier', '--check', '--log-level', 'warn', '.');
await run('npx', 'eslint', '.', '--max-warnings', '0');
await run('npx', 'tsc', '-p', 'tsconfig.json');
await run('npx', 'tsx', 'scripts/check-texts.ts');
