/*
 * Makes a write fail after a successful one, to check that reads prefer the remembered value over
 * the older stored one.
 */
import { safeLocalStorage } from './browser-storage';

test("a value that doesn't fit into the browser's storage can still be read until the page closes", async () => {
  localStorage.clear();
  expect(safeLocalStorage.set('answer', 'A long text.')).toBe(true);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  expect(safeLocalStorage.set('answer', 'A long text, and one more sentence.')).toBe(false);
  expect(safeLocalStorage.get('answer')).toContain('one more sentence');
  expect(localStorage.getItem('answer')).toBe('A long text.');

  // Only `setItem` is mocked, so this really removes the old value and also forgets the remembered
  // one.
  safeLocalStorage.remove('answer');
  expect(safeLocalStorage.get('answer')).toBeNull();
  expect(localStorage.getItem('answer')).toBeNull();
  vi.restoreAllMocks();
});
