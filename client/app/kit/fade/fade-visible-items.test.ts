import { opacityWithin } from './fade-visible-items';

const strip = { left: 100, right: 300 };

describe('fadeVisibleItems', () => {
  it.each([
    ['inside the strip is opaque', 100, 300, 1],
    ['with a quarter cut off on the right has an opacity of 0.75', 225, 325, 0.75],
    ['with a quarter cut off on the left has an opacity of 0.75', 75, 175, 0.75],
    ['with more than half cut off has the lowest opacity', 20, 120, 0.5],
    ['outside on the left has the lowest opacity', 0, 90, 0.5],
    ['outside on the right has the lowest opacity', 310, 400, 0.5],
    ['cut off on both sides has the opacity for its right side', 50, 350, 250 / 300],
  ])('in a horizontally scrolling strip, an item %s', (_, left, right, opacity) => {
    expect(opacityWithin(strip, { left, right })).toBeCloseTo(opacity);
  });
});
