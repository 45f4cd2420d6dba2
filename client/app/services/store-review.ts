import { phoneIsReady } from '@app/data/phone';

/** Asks whoever uses the phone app to rate it in the store, where that can't be asked on the store's own page. */
export async function askForStoreReview(): Promise<void> {
  const review = (await phoneIsReady()).plugins?.AppReview;
  review?.requestReview().catch(() => review.openStoreScreen());
}
