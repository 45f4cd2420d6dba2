import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';
import { deployedPage } from './deployed-page.mjs';

test.each(["Clinica D'Arc", '`${name}`', '</script>"\\\n%'])('no setting breaks the page: %s', (name) => {
  const page = readFileSync('client/index.html', 'utf8');
  const settings = { ROOT_URL: 'https://app.example.ro/', PUBLIC_SETTINGS: { operator: { name } } };
  // Another deployment's page can be filled in anew.
  const filled: string = deployedPage(
    deployedPage(page, { ROOT_URL: 'https://other.example.ro/' }),
    settings,
  );
  const [, script] = /<script>(.*?)<\/script>/s.exec(filled)!;
  expect(runInNewContext(`${script} runtimeConfiguration`, { decodeURIComponent, JSON })).toEqual(settings);
  expect(filled.match(/(?<="og:(?:url|image)" content=")[^"]*/g)).toEqual([
    'https://app.example.ro/',
    'https://app.example.ro/assets/kv-intro.png',
  ]);
});
