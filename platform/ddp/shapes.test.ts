import { expect, test } from 'vitest';
import { fileContent, html, MEGABYTE } from './shapes';

test('large files and pages are taken up to their limit', () => {
  const file = (bytes: number) => Buffer.alloc(bytes, 'Kelvora').toString('base64');
  expect(fileContent(10 * MEGABYTE)(file(10 * MEGABYTE))).toHaveLength(10 * MEGABYTE);
  for (const refused of [file(10 * MEGABYTE + 1), '', undefined, { length: 3 }]) {
    expect(() => fileContent(10 * MEGABYTE)(refused)).toThrow();
  }
  expect(html('<p>'.repeat(100_000))).toHaveLength(300_000);
});
