import type { AppRatingReview } from '@model/records/doctor-profile';
import { monthsAfter } from '@model/rules/months-after';

const MONTHS_BETWEEN_PROMPTS = 3;

export function appReviewIsDue(review: AppRatingReview | undefined, now: Date): boolean {
  if (!review) return true;
  if (review.rated || !review.lastPrompt) return false;
  return monthsAfter(review.lastPrompt, MONTHS_BETWEEN_PROMPTS) < now;
}
