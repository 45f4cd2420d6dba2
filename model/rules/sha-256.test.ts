/*
 * Compares the hash with Node's for 0 to 199 UTF-16 units, which covers every padding case,
 * multi-byte characters and emoji cut in half.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { sha256 } from './sha-256';

it('the SHA-256 hash equals the hash from Node.js for texts of any length', () => {
  for (let length = 0; length < 200; length++) {
    const text = 'parolă 🔑 ț'.repeat(20).slice(0, length);
    expect(sha256(text)).toBe(createHash('sha256').update(text).digest('hex'));
  }
});
