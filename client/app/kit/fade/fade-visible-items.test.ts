import { opacityWithin } from './fade-visible-items';

const strip = { left: 100, right: 300 };

describe('fading at the edges of a strip', () => {
  it.each([
    ['inside', 100, 300, 1],
    ['three quarters before the right edge', 225, 325, 0.75],
    ['three quarters after the left edge', 75, 175, 0.75],
    ['less than half inside', 20, 120, 0.5],
    ['outside, on the left', 0, 90, 0.5],
    ['outside, on the right', 310, 400, 0.5],
    ['across both edges: the right one counts', 50, 350, 250 / 300],
  ])('%s', (_, left, right, opacity) => {
    expect(opacityWithin(strip, { left, right })).toBeCloseTo(opacity);
  });
});
