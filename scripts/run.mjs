import { spawn } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

/** Runs a command with its output shown; resolves when it ends well, otherwise ends this process with its code. */
export const run = (command, ...args) =>
  new Promise((resolve) => {
    console.log(`\n> ${[command, ...args].join(' ')}`);
    spawn(command, args, { stdio: 'inherit' }).on('exit', (code) =>
      code === 0 ? resolve() : process.exit(code ?? 1),
    );
  });

/** Installs the packages where they are missing or older than the lock file, so that a bare clone just works. */
export async function installPackages() {
  const installed = 'node_modules/.package-lock.json';
  const isFresh =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs;
  if (!isFresh) await run('npm', 'ci');
}
