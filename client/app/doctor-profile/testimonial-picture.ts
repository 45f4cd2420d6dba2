/*
 * Bundles the address of a testimonial's picture with the server calls that generate and delete
 * it, each reporting its outcome in a toast.
 */
import { inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import { errorReasonToast, recordActions } from '@app/services/user-action';
import { AWS_CLOUDFRONT_BASE_URL } from '@model/deployment';

/**
 * Call it while a component is being constructed, for example in a field initializer, because it
 * uses `inject`. `questionId` is a function so that the current id is read when needed. `onMade`
 * receives the new file name after generation; `remove` has no such callback.
 */
export function testimonialPicture(questionId: () => string, onMade?: (image: string) => void) {
  const connection = inject(PlatformConnection);
  const toasts = inject(Toasts);
  const action = recordActions(questionId);
  return {
    addressOf: (image: string) => `${AWS_CLOUDFRONT_BASE_URL}/questions/${questionId()}/feedback/${image}`,
    generate: action(async (questionId) => {
      const image = await connection.call('generateFeedbackImage', questionId);
      onMade?.(image);
      toasts.success('Imagine generată cu succes!');
    }, errorReasonToast('Eroare la generarea imaginii!')),
    remove: action(async (questionId) => {
      await connection.call('deleteFeedbackImage', questionId);
      toasts.success('Imagine ștearsă cu succes!');
    }, errorReasonToast('Eroare la ștergerea imaginii!')),
  };
}
