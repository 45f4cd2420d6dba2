/*
 * Checks the names under which ZIP archives are offered for download: an existing extension is
 * kept in any letter case, direction marks disappear before the extension is examined, and a
 * missing name gets a default.
 */
import { expect, test } from 'vitest';
import { archiveName } from './archive-name';

test.each([
  ['no second ".zip" is added to the name of a ZIP archive', 'RMN genunchi.ZIP', 'RMN genunchi.ZIP'],
  [
    'invisible characters are removed from the file name of a downloaded ZIP archive',
    'rezultate \u202epiz.exe',
    'rezultate piz.exe.zip',
  ],
  ['a ZIP archive without a name is downloaded as "arhiva.zip"', undefined, 'arhiva.zip'],
])('%s', (_rule, name, shown) => {
  expect(archiveName(name)).toBe(shown);
});
