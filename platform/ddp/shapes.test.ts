/*
 * Checks how uploads, long articles and control characters are treated at their limits.
 */
import { expect, test } from 'vitest';
import { fileContent, filledText, html, line, MEGABYTE, text } from './shapes';

test('the server accepts long news articles, and uploaded files up to a size limit', () => {
  const file = (bytes: number) => Buffer.alloc(bytes, 'Kelvora').toString('base64');
  expect(fileContent(10 * MEGABYTE)(file(10 * MEGABYTE))).toHaveLength(10 * MEGABYTE);
  // One byte too many, no content, and two values that aren't texts, which count as empty.
  for (const refused of [file(10 * MEGABYTE + 1), '', undefined, { length: 3 }]) {
    expect(() => fileContent(10 * MEGABYTE)(refused)).toThrow();
  }
  expect(html('<p>'.repeat(100_000))).toHaveLength(300_000);
});

test('control characters are removed from texts, and line breaks from names', () => {
  // Only the escape character itself goes; the `[2J` after it is ordinary text.
  expect(text()('Bună\0\x1b[2J,\r\n\tdoctore\x85')).toBe('Bună[2J,\r\n\tdoctore');
  expect(line()(' Ana\r\nBcc:\t\x07 Pop ')).toBe('Ana Bcc: Pop');
  // Blank once the control character is gone.
  expect(() => filledText()('\0 ')).toThrow();
});
