import { cordovaReady } from '@app/data/cordova';

/** Opens the phone app's rating dialog, or the app's page in the store if that fails. */
export async function askForStoreReview(): Promise<void> {
  const review = (await cordovaReady()).plugins?.AppReview;
  review?.requestReview().catch(() => review.openStoreScreen());
}
