import { inject } from '@angular/core';
import { isRefused } from '@app/data/unanswered';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { QuestionSender } from '@app/payment/question-sender';
import { refusalNotice } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';

/** Whether cards are taken now. A switch that the platform can't read counts as off; a broken line says nothing. */
export const cardsAreTaken = (sender: QuestionSender): Promise<boolean> =>
  sender.paymentsAreOn().catch((error) => {
    if (isRefused(error)) return false;
    throw error;
  });

/** Yields what tells a patient that the way to the card processor did not open. */
export function paymentRefusal(): (error: PlatformError) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const tellUnanswered = refusalNotice();
  return (error) => {
    if (!isRefused(error)) return tellUnanswered(error);
    toasts.error(
      translate.instant('Nu s-a plătit nimic. Te rugăm să încerci din nou.'),
      translate.instant('Plata nu a fost efectuată'),
    );
  };
}
