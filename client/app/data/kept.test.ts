/*
 * Makes `localStorage` refuse a write, to check that `onDevice` still returns the newest value.
 */
import { onDevice } from './kept';

test('a browser without room keeps the older value, and the page knows the newer one', async () => {
  localStorage.clear();
  expect(onDevice.set('answer', 'A long text.')).toBe(true);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  expect(onDevice.set('answer', 'A long text, and one more sentence.')).toBe(false);
  expect(onDevice.get('answer')).toContain('one more sentence');
  expect(localStorage.getItem('answer')).toBe('A long text.');

  // Both copies must go: a leftover in either the page or `localStorage` could bring the removed
  // answer back.
  onDevice.remove('answer');
  expect(onDevice.get('answer')).toBeNull();
  expect(localStorage.getItem('answer')).toBeNull();
  vi.restoreAllMocks();
});
