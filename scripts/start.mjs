// Serves the client with the local platform on port 3000 or `PORT`, and rebuilds the client after each change.
import { spawn } from 'node:child_process';
import { existsSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { installPackages } from './run.mjs';

const port = process.env.PORT ?? '3000';
const refusePort = () => {
  console.error(`Port ${port} is in use. PORT=<number> npm start takes another one.`);
  process.exit(1);
};
// Browsers try ::1 first for localhost, so they would show another server that uses this port there.
await new Promise((resolve) => connect(port, '::1', refusePort).on('error', resolve));
const portHolder = createServer((socket) => socket.destroy());
await new Promise((resolve) => portHolder.listen(port, '127.0.0.1', resolve).on('error', refusePort));

await installPackages();
const folder = `dist/start-${port}`;
rmSync(folder, { recursive: true, force: true });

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
process.env.CLIENT_FOLDER = `${folder}/browser`;
start('ng', 'build', '--watch', '--configuration', 'development', '--output-path', folder);
while (!existsSync(`${folder}/browser/index.html`)) await pause(200);
await new Promise((resolve) => portHolder.close(resolve));
start('tsx', 'watch', '--clear-screen=false', 'platform/main.ts');
