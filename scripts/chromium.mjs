import { spawnSync } from 'node:child_process';
import { findProgram, installFromDebian } from './programs.mjs';

/** The headless shell needs less processor time than the full browser. */
const SHELL = 'chromium-headless-shell';
const names = [SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** Returns the path of the browser for the tests. If it is undefined, Playwright uses its own browser. */
export const findChromium = () => process.env.CHROMIUM_PATH || names.map(findProgram).find(Boolean);

export function ensureChromium() {
  if (process.env.CHROMIUM_PATH || findProgram(SHELL)) return;
  installFromDebian(SHELL, 'fonts-liberation');
  if (findChromium()) return;
  const download = ['playwright', 'install', '--only-shell', 'chromium'];
  if (spawnSync('npx', download, { stdio: 'inherit' }).status === 0) return;
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
