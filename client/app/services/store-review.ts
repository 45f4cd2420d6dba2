/** Asks whoever uses the phone app to rate it in the store, where that can't be asked on the store's own page. */
export function askForStoreReview(): void {
  const review = window.cordova?.plugins?.AppReview;
  review?.requestReview().catch(() => review.openStoreScreen());
}
