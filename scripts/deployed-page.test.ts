/*
 * Checks that deployment settings survive their way into the web page, and that bad settings files
 * stop the scripts with a clear message. The first test fills the real page and runs its script to
 * read the settings back. The second starts the scripts as separate processes, because they end
 * themselves on an error.
 */
import { execFile } from 'node:child_process';
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';
import { deployedPage } from './deployed-page.mjs';

test.each([
  ['an apostrophe', "Clinica D'Arc"],
  ['backticks', '`${name}`'],
  ['a script tag', '</script>"\\\n%'],
])("%s in the settings file can't break the built web page", (_, name) => {
  const page = readFileSync('client/index.html', 'utf8');
  const settings = { ROOT_URL: 'https://app.example.ro/', PUBLIC_SETTINGS: { operator: { name } } };
  // The page already contains other settings, which must be replaced.
  const filled: string = deployedPage(
    deployedPage(page, { ROOT_URL: 'https://other.example.ro/' }),
    settings,
  );
  // The settings are read as a browser would read them: the page's first inline script runs in an
  // empty context, and the name added at its end becomes the result.
  const [, script] = /<script>(.*?)<\/script>/s.exec(filled)!;
  expect(runInNewContext(`${script} runtimeConfiguration`, { decodeURIComponent, JSON })).toEqual(settings);
  expect(filled.match(/(?<="og:(?:url|image)" content=")[^"]*/g)).toEqual([
    'https://app.example.ro/',
    'https://app.example.ro/assets/kv-intro.png',
  ]);
});

test.each([
  ['is missing', 'nowhere.json', undefined, 'There is no file'],
  ["isn't valid JSON", 'broken.json', '{', 'broken.json: '],
  [
    'lacks a required setting',
    'short.json',
    '{"ROOT_URL":"https://a.ro/","DDP_DEFAULT_CONNECTION_URL":"https://a.ro/"}',
    'operator.name',
  ],
])('the build stops and explains the problem if the settings file %s', async (_, name, content, reason) => {
  const file = join(mkdtempSync(join(tmpdir(), 'kelvora-')), name);
  if (content) writeFileSync(file, content);
  for (const script of ['build', 'phone-app']) {
    // A failing exit rejects the promise with an error that carries the exit code and the output,
    // so both outcomes can be read alike.
    const { code, stderr } = (await promisify(execFile)('node', [`scripts/${script}.mjs`, file]).catch(
      (error: { code: number; stderr: string }) => error,
    )) as { code: number; stderr: string };
    // Exactly one line is expected, so a stack trace would fail the test.
    expect([code, stderr.trim().split('\n')]).toEqual([1, [expect.stringContaining(reason)]]);
  }
});
