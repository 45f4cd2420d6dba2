import { spawn } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

/** Runs a command and shows its output. This process exits if the command fails or Ctrl+C is pressed. */
export const run = (command, ...args) =>
  new Promise((resolve) => {
    console.log(`\n> ${[command, ...args].join(' ')}`);
    // After Ctrl+C, wait until the command has stopped: an `npm ci` that is still stopping would disturb the next one.
    let isInterrupted = false;
    const interrupt = () => (isInterrupted = true);
    process.on('SIGINT', interrupt);
    spawn(command, args, { stdio: 'inherit' }).on('exit', (code) => {
      if (code !== 0 || isInterrupted) process.exit(code || 1);
      process.off('SIGINT', interrupt);
      resolve();
    });
  });

export async function runSideBySide(...commands) {
  const runs = commands.map(
    ([command, ...args]) =>
      new Promise((resolve) => {
        const started = Date.now();
        const child = spawn(command, args, { stdio: ['ignore', 'pipe', 'pipe'] });
        const output = [];
        for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => output.push(text));
        child.on('close', (code) => {
          const seconds = Math.round((Date.now() - started) / 1000);
          console.log(`\n> ${[command, ...args].join(' ')} (${seconds} s)\n${Buffer.concat(output)}`);
          resolve(code === 0);
        });
      }),
  );
  if ((await Promise.all(runs)).includes(false)) process.exit(1);
}

export async function installPackages() {
  const installed = 'node_modules/.package-lock.json';
  const isFresh =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs;
  if (!isFresh) await run('npm', 'ci', '--include=dev');
}
