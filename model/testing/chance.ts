/** Creates a generator of random numbers from 0 to 1. The same seed gives the same numbers. */
export function chanceOf(seed: number): () => number {
  let state = seed;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}
