// Runs all checks and tests, and installs what they need.
import { ensureChromium } from './chromium.mjs';
import { findProgram, installFromDebian } from './programs.mjs';
import { installPackages, run, runSideBySide } from './run.mjs';

await installPackages();
ensureChromium();
if (!findProgram('nginx')) installFromDebian('nginx');
// A failure in any of these exits the process, so the end-to-end tests run only after a successful
// build.
await runSideBySide(
  ['npm', 'run', 'check'],
  ['npx', 'vitest', 'run'],
  ['npx', 'ng', 'test', '--watch=false'],
  ['npm', 'run', 'build'],
);
await run('npm', 'run', 'e2e');
// nginx is searched for again, because the installation above may have done nothing or failed.
if (!process.env.NGINX_PATH && !findProgram('nginx'))
  console.log('The tests of the deployment were skipped, because nginx is missing.');
