import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** It draws the same pages with half the processor time of a whole browser. */
const SHELL = 'chromium-headless-shell';
const names = [SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const folders = (process.env.PATH ?? '').split(delimiter);
const find = (name) => folders.map((folder) => join(folder, name)).find((file) => existsSync(file));

/** The browser for the tests: the setting CHROMIUM_PATH, or the best on the PATH. */
export const findChromium = () => process.env.CHROMIUM_PATH || names.map(find).find(Boolean);

function installShell() {
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
  const packages = [SHELL, 'fonts-liberation'];
  execFileSync('apt-get', ['update'], options);
  execFileSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], options);
}

/** On Debian, root gets the distribution's own. */
export function ensureChromium() {
  if (process.env.CHROMIUM_PATH || find(SHELL)) return;
  try {
    if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) installShell();
  } catch (error) {
    console.error(`${SHELL} could not be installed: ${error.message}`);
  }
  if (findChromium()) return;
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
