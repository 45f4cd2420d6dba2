/*
 * Reports to analytics that the wizard was opened, that the user continues to payment and that a
 * question is sent. The data is read from WizardContext and WizardStore at the moment of the call,
 * so each method has to be called while they still hold the state to be reported. The report about
 * opening is a separate function that gets everything as arguments, so it can be used without a
 * WizardStore.
 */
import { inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime } from '@app/data/clock';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { Bill } from '@model/rules/bill';
import { hasValidCardSaved } from '@model/rules/payments';
import { pick } from '@model/rules/pick';
import { extraOptions } from '@model/tables/extras';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

/**
 * Sent as the user id when nobody is signed in, so that the field is never missing.
 */
export const NOT_SIGNED_IN = 'user not logged in';

export function reportOpening(
  analytics: AnalyticsService,
  context: WizardContext,
  userId: string,
  freeQuestion = false,
): void {
  const doctorId = context.doctorId();
  const { isFollowUp, isVideoMeeting } = context.entry!;
  // A free question counts as a free answer too. The reverse doesn't hold: a free answer known
  // from the URL leaves `freeQuestion` false.
  const freeAnswer = freeQuestion || context.freeAnswer;
  analytics.logToGoogleAnalytics('AskQuestionClick', analyticsAction`${{ userId }}`);
  analytics.segmentTrack('Write Question', {
    doctorId,
    isFollowUp,
    freeAnswer,
    freeQuestion,
    isVideoMeeting,
  });
  analytics.log('OpenQuestionModal');
  analytics.logFbAddToCart(doctorId, isFollowUp, freeAnswer, freeQuestion);
}

@Injectable()
export class WizardEvents {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly context = inject(WizardContext);
  private readonly store = inject(WizardStore);

  opened(): void {
    // A total of 0 counts as a free question only in a practice. For other questions, the URL
    // alone decides what is reported as free.
    const isFree = this.context.isPractice && !this.store.order.bill().total;
    reportOpening(this.analytics, this.context, this.userId, isFree);
  }

  confirms(): void {
    this.analytics.logToGoogleAnalytics('ContinueToPaymentStep');
    this.analytics.logEvent('ContinueToPaymentStep', this.store.question().title);
    this.analytics.segmentTrack('Confirm Question', this.summary());
    this.analytics.logFbInitCheckout(this.store.order.bill().total);
  }

  sends({ total }: Bill): void {
    const summary = this.summary();
    if (this.context.entry!.isFreeClarification) {
      this.analytics.segmentTrack('Free Clarification', { ...summary, isFreeClarification: true });
      // A clarification ends here, so it is logged neither as a paid or free question nor as a
      // posted one.
      return;
    }
    if (total) {
      // Tells whether the user has a valid saved card at this moment, not which card the payment
      // will use.
      const isTokenPayment = hasValidCardSaved(this.accounts.user(), currentTime());
      this.analytics.segmentTrack('Card Processor', { ...summary, isTokenPayment });
      this.analytics.log('ClickPayWithCard', analyticsAction`${total} lei`);
    } else {
      this.analytics.segmentTrack('Free Question', summary);
      this.analytics.log('ClickPostFreeQuestion', analyticsAction`0 lei`);
    }
    // Reached by both paid and free questions.
    this.analytics.logToGoogleAnalytics('PostQuestionClick');
    this.analytics.logAdsPostQuestionConversion(this.store.question().title);
  }

  /**
   * Contains the number of files instead of the files themselves: a question with three files
   * gives `numberOfFiles: 3`. The title is left out, and callers that need it log it separately.
   */
  private summary() {
    const question = this.store.question();
    return {
      ...pick(question, [...extraOptions, 'isFollowUp', 'isVideoMeeting']),
      numberOfFiles: question.files.length,
      priceTotal: this.store.order.bill().total,
    };
  }

  private get userId(): string {
    return this.accounts.userId() ?? NOT_SIGNED_IN;
  }
}
