import { inject, Injectable, untracked } from '@angular/core';
import { storedLanguage } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { hasValidCardSaved } from '@model/rules/payments';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

export const NOT_SIGNED_IN = 'user not logged in';

/** Somebody wants to ask, signed in or not. */
export function tellOpening(
  analytics: AnalyticsService,
  target: WizardTarget,
  userId: string,
  freeQuestion: boolean,
): void {
  const doctorId = untracked(target.doctorId);
  const { isFollowUp, isVideoMeeting } = target.entry!;
  const freeAnswer = !!untracked(target.doctor)?.freeAnswer;
  analytics.logToGoogleAnalytics('AskQuestionClick', userId);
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

/** Reports how far patients get with a question. */
@Injectable()
export class WizardEvents {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly target = inject(WizardTarget);
  private readonly written = inject(WrittenQuestion);

  opened(): void {
    tellOpening(this.analytics, this.target, this.userId, untracked(this.written.checkout.isFree));
  }

  closed(): void {
    this.analytics.log('CloseQuestionModal');
  }

  confirms(): void {
    this.analytics.log('ContinueToPaymentStep');
    this.analytics.segmentTrack('Confirm Question', this.summary());
    this.analytics.logFbInitCheckout(this.written.checkout.price());
  }

  paysByCard(): void {
    const price = this.written.checkout.price();
    if (storedLanguage() === 'en') {
      this.analytics.log('ClickPayWithCardEn', `${price} lei (equivalent in EUR)`);
      this.analytics.logEvent(
        `Attemt to pay[${price} lei (equivalent in EUR)] in English version for user[${this.userId}]`,
      );
    }
    const isTokenPayment = hasValidCardSaved(this.accounts.user());
    this.analytics.segmentTrack('Card Processor', { ...this.summary(), isTokenPayment });
    this.analytics.log('ClickPayWithCard', `${price} lei`);
    this.posts();
  }

  sendsFree(): void {
    this.analytics.segmentTrack('Free Question', this.summary());
    this.analytics.log('ClickPostFreeQuestion', '0 lei');
    this.posts();
  }

  wouldSendFreeInEnglish(): void {
    this.analytics.log('ClickPostFreeQuestionEn', `${this.written.checkout.price()} lei (equivalent in $)`);
    this.analytics.logEvent(`Attemt to post free question in English version for user[${this.userId}]`);
  }

  sendsClarification(): void {
    this.analytics.segmentTrack('Free Clarification', { ...this.summary(), isFreeClarification: true });
  }

  private posts(): void {
    const { title } = this.written.question();
    this.analytics.logToGoogleAnalytics('PostQuestionClick');
    this.analytics.logAdsPostQuestionConversion(title);
  }

  private summary() {
    const question = this.written.question();
    const { title, extendedChars, attachImage, attachVideo, priority, isFollowUp, isVideoMeeting } = question;
    const { medicalTestsInterpretation, medicalImagisticsInterpretation } = question;
    return {
      title,
      extendedChars,
      attachImage,
      attachVideo,
      numberOfFiles: question.files.length,
      priority,
      medicalTestsInterpretation,
      medicalImagisticsInterpretation,
      priceTotal: this.written.checkout.price(),
      isFollowUp,
      isVideoMeeting,
    };
  }

  private get userId(): string {
    return untracked(this.accounts.userId) ?? NOT_SIGNED_IN;
  }
}
