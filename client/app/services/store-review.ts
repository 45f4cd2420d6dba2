import { cordovaReady } from '@app/data/cordova';

/** Asks whoever uses the phone app to rate it in the store, where that can't be asked on the store's own page. */
export async function askForStoreReview(): Promise<void> {
  const review = (await cordovaReady()).plugins?.AppReview;
  review?.requestReview().catch(() => review.openStoreScreen());
}
