import { expect, test } from 'vitest';
import { appReviewIsDue } from './app-review';

test('a doctor who has not rated the app is asked for a rating again after three months', () => {
  const now = new Date(2026, 5, 15);
  const askedIn = (month: number, rated = false) =>
    appReviewIsDue({ rated, lastPrompt: new Date(2026, month, 10) }, now);
  expect(appReviewIsDue(undefined, now)).toBe(true);
  expect([askedIn(2), askedIn(3), askedIn(2, true)]).toEqual([true, false, false]);
  expect(appReviewIsDue({ rated: false }, now)).toBe(false);
});
