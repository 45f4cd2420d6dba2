// Every check there is, on a bare clone too.
import { ensureChromium } from './chromium.mjs';
import { installPackages, run } from './run.mjs';

await installPackages();
ensureChromium();
await run('npm', 'run', 'check');
await run('npm', 'run', 'unit');
await run('npm', 'run', 'build');
await run('npm', 'run', 'e2e');
