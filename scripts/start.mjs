// Builds the client, again at every change, and serves it with the local platform on port 3000 (or PORT).
import { spawn } from 'node:child_process';
import { existsSync, rmSync } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';
import { installPackages } from './run.mjs';

await installPackages();
rmSync('dist/client', { recursive: true, force: true });

const children = [];
const start = (command, ...args) => {
  const child = spawn(`node_modules/.bin/${command}`, args, { stdio: 'inherit' });
  child.on('exit', (code) => stop(code ?? 0));
  children.push(child);
};
const stop = (code) => {
  children.forEach((child) => child.kill());
  process.exit(code);
};
process.on('SIGINT', () => stop(0));
process.on('SIGTERM', () => stop(0));

process.env.KEEP_ALL_STYLES = 'yes';
start('ng', 'build', '--watch', '--configuration', 'development');
while (!existsSync('dist/client/index.html')) await pause(200);
start('tsx', 'watch', '--clear-screen=false', 'platform/main.ts');
