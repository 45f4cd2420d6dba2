/** Chance for tests, from 0 to 1: the same numbers for the same seed. */
export function chanceOf(seed: number): () => number {
  let state = seed;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}
