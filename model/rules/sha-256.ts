/**
 * Computes SHA-256 in plain JavaScript. The round constants and the initial state are derived from
 * prime numbers once, when the module loads. Each call pads the UTF-8 bytes into blocks of 16
 * words and mixes them into the state one after another.
 */
const primes = [2];
for (let n = 3; primes.length < 64; n += 2) if (primes.every((prime) => n % prime)) primes.push(n);
/**
 * Keeps the first 32 bits of the fractional part, as a signed integer.
 */
const fraction = (number: number): number => ((number % 1) * 2 ** 32) | 0;
const constants = primes.map((prime) => fraction(Math.cbrt(prime)));
const start = primes.slice(0, 8).map((prime) => fraction(Math.sqrt(prime)));

const turn = (word: number, by: number): number => (word >>> by) | (word << (32 - by));

/** Returns the hash as hexadecimal digits. The browser's own function works only on secure pages. */
export function sha256(text: string): string {
  const bytes = new TextEncoder().encode(text);
  // Leaves room for the end marker and 8 length bytes: 55 bytes fit into one block, 56 need two.
  const blocks = new Uint32Array((((bytes.length + 8) >> 6) + 1) * 16);
  [...bytes, 0x80].forEach((byte, at) => (blocks[at >> 2]! |= byte << (24 - (at % 4) * 8)));
  // The length in bits fills just the last word, so the text must stay below 2 ** 29 bytes.
  blocks[blocks.length - 1] = bytes.length * 8;

  let state = start;
  for (let at = 0; at < blocks.length; at += 16) {
    const words = [...blocks.subarray(at, at + 16)];
    let [a, b, c, d, e, f, g, h] = state as [number, number, number, number, number, number, number, number];
    for (let round = 0; round < 64; round++) {
      if (round >= 16) {
        const [early, late] = [words[round - 15]!, words[round - 2]!];
        const mixed =
          (turn(early, 7) ^ turn(early, 18) ^ (early >>> 3)) +
          (turn(late, 17) ^ turn(late, 19) ^ (late >>> 10));
        words.push((words[round - 16]! + words[round - 7]! + mixed) | 0);
      }
      const choice = (turn(e, 6) ^ turn(e, 11) ^ turn(e, 25)) + ((e & f) ^ (~e & g));
      const majority = (turn(a, 2) ^ turn(a, 13) ^ turn(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
      const next = (h + choice + constants[round]! + words[round]!) | 0;
      [a, b, c, d, e, f, g, h] = [(next + majority) | 0, a, b, c, (d + next) | 0, e, f, g];
    }
    // `map` creates a new array, so `start` stays intact for the next call.
    state = [a, b, c, d, e, f, g, h].map((word, at) => (word + state[at]!) | 0);
  }
  // `>>> 0` makes the word unsigned, and the padding keeps its leading zeros.
  return state.map((word) => (word >>> 0).toString(16).padStart(8, '0')).join('');
}
