import { findProgram, installFromDebian } from './programs.mjs';

/** The headless shell needs less processor time than the full browser. */
const SHELL = 'chromium-headless-shell';
const names = [SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** Returns the browser for the tests: `CHROMIUM_PATH` if set, or else an installed browser. */
export const findChromium = () => process.env.CHROMIUM_PATH || names.map(findProgram).find(Boolean);

export function ensureChromium() {
  if (process.env.CHROMIUM_PATH || findProgram(SHELL)) return;
  installFromDebian(SHELL, 'fonts-liberation');
  if (findChromium()) return;
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
