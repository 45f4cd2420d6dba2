/*
 * Builds the phone page from the client's real HTML, so a change there that breaks a replacement
 * shows up here.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { phonePage } from './phone-page.mjs';

test("the phone app's HTML page contains the app's settings and the Cordova script", () => {
  const settings = { ROOT_URL: 'https://app.example.ro/', PUBLIC_SETTINGS: { generalEmail: "o'connor" } };
  const page: string = phonePage(readFileSync('client/index.html', 'utf8'), settings);
  const [, configuration] = /decodeURIComponent\(`(.*)`\)/.exec(page)!;
  expect(JSON.parse(decodeURIComponent(configuration!))).toEqual(settings);
  // The page's own viewport tag must be gone, leaving the app's.
  expect(page.match(/name="viewport"/g)).toHaveLength(1);
  expect(page).toContain('content="https://app.example.ro/assets/');
  expect(page.indexOf('cordova.js')).toBeLessThan(page.indexOf('<body>'));
});
