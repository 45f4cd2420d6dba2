import { expect, test } from 'vitest';
import { archiveName } from './archive-name';

test.each([
  ['RMN genunchi.ZIP', 'RMN genunchi.ZIP'],
  ['rezultate \u202epiz.exe', 'rezultate piz.exe.zip'],
  [undefined, 'arhiva.zip'],
])('an archive called %j is shown as %j', (name, shown) => {
  expect(archiveName(name)).toBe(shown);
});
