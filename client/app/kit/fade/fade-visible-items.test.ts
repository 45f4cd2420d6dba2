/*
 * Checks the opacity of items at various positions against a strip that reaches from 100 to 300.
 * The expected values are the visible share of the item's width, but never less than 0.5.
 */
import { opacityWithin } from './fade-visible-items';

const strip = { left: 100, right: 300 };

it.each([
  ["that is fully visible isn't faded", 100, 300, 1],
  ['with a quarter cut off on the right has an opacity of 0.75', 225, 325, 0.75],
  ['with a quarter cut off on the left has an opacity of 0.75', 75, 175, 0.75],
  ['with more than half cut off has an opacity of 0.5', 20, 120, 0.5],
  ['scrolled out of view on the left has an opacity of 0.5', 0, 90, 0.5],
  ['scrolled out of view on the right has an opacity of 0.5', 310, 400, 0.5],
  ['cut off on both sides is faded as if cut off on the right alone', 50, 350, 250 / 300],
])('in a horizontally scrolling strip, an item %s', (_, left, right, opacity) => {
  expect(opacityWithin(strip, { left, right })).toBeCloseTo(opacity);
});
