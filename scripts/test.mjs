// Every check there is, on a bare clone too.
import { ensureChromium } from './chromium.mjs';
import { findProgram, installFromDebian } from './programs.mjs';
import { installPackages, run, runSideBySide } from './run.mjs';

await installPackages();
ensureChromium();
// One of the browser tests puts it in front of a platform, and says so where it is missing.
if (!findProgram('nginx')) installFromDebian('nginx');
await runSideBySide(
  ['npm', 'run', 'check'],
  ['npx', 'vitest', 'run'],
  ['npx', 'ng', 'test', '--watch=false'],
  ['npm', 'run', 'build'],
);
await run('npm', 'run', 'e2e');
