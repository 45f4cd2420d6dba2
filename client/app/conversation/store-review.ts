/*
 * Asks for an app review through a Cordova plugin, if present, with the store screen as the
 * fallback.
 */
import { cordovaReady } from '@app/data/cordova';

export async function askForStoreReview(): Promise<void> {
  const review = (await cordovaReady()).plugins?.AppReview;
  review?.requestReview().catch(() => review.openStoreScreen());
}
