import { findProgram, installFromDebian } from './programs.mjs';

/** It draws the same pages with half the processor time of a whole browser. */
const SHELL = 'chromium-headless-shell';
const names = [SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The browser for the tests: the setting CHROMIUM_PATH, or the best on the PATH. */
export const findChromium = () => process.env.CHROMIUM_PATH || names.map(findProgram).find(Boolean);

export function ensureChromium() {
  if (process.env.CHROMIUM_PATH || findProgram(SHELL)) return;
  installFromDebian(SHELL, 'fonts-liberation');
  if (findChromium()) return;
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
