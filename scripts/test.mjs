// Every check there is, on a bare clone too.
import { ensureChromium } from './chromium.mjs';
import { installPackages, run, runSideBySide } from './run.mjs';

await installPackages();
ensureChromium();
await runSideBySide(
  ['npm', 'run', 'check'],
  ['npx', 'vitest', 'run'],
  ['npx', 'ng', 'test', '--watch=false'],
  ['npm', 'run', 'build'],
);
await run('npm', 'run', 'e2e');
