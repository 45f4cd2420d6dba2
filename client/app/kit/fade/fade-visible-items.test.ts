import { opacityWithin } from './fade-visible-items';

const strip = { left: 100, right: 300 };

describe('fading at the edges of a strip', () => {
  it.each([
    ['inside', 100, 300, 1],
    ['nine tenths before the right edge', 210, 310, 0.9],
    ['nine tenths after the left edge', 90, 190, 0.9],
    ['less than half inside, and still readable', 20, 120, 0.8],
    ['outside, on the left', 0, 90, 0.8],
    ['outside, on the right', 310, 400, 0.8],
    ['across both edges: the right one counts', 50, 350, 250 / 300],
  ])('%s', (_, left, right, opacity) => {
    expect(opacityWithin(strip, { left, right })).toBeCloseTo(opacity);
  });
});
