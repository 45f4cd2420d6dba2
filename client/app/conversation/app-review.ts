import type { AppRatingReview } from '@model/records/doctor-profile';
import { monthsAfter } from '@model/rules/months-after';

/** Months until a doctor who has not rated the app is asked once more. */
const PAUSE = 3;

/** Whether it is time to ask a doctor to rate the phone app. */
export function appReviewIsDue(review: AppRatingReview | undefined, now: Date): boolean {
  if (!review) return true;
  if (review.rated || !review.lastPrompt) return false;
  return monthsAfter(review.lastPrompt, PAUSE) < now;
}
