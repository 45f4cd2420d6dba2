import { Location } from '@angular/common';
import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { storedLanguage } from '@app/i18n/translate.service';
import { followPaymentSwitch, PaymentRoad } from '@app/payment/payment-road';
import { QuestionSender } from '@app/payment/question-sender';
import { AnalyticsService } from '@app/services/analytics.service';
import { FlowOutlets } from '@app/services/flow-outlets';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import { ConsultationRequest } from './consultation-request';
import { ConsultationTarget } from './consultation-target';

/** How many entries of the history each state of the address lies after the page. */
const depths: Partial<Record<string, number>> = { 'write-question': 1, 'confirm-payment': 2 };

/**
 * Leads through the request and sends it. Each step is an entry of the browser's history: the way back leads from the
 * payment to the form, and from there to the page.
 */
@Injectable()
export class ConsultationFlow {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly location = inject(Location);
  private readonly outlets = inject(FlowOutlets);
  private readonly request = inject(ConsultationRequest);
  private readonly router = inject(Router);
  private readonly sender = inject(QuestionSender);
  private readonly target = inject(ConsultationTarget);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });
  private readonly addressStep = computed(() => this.params().get('state') ?? '');

  readonly road = new PaymentRoad({ isBusy: this.request.isBeingSent });
  /** Undefined until it is known. */
  readonly paymentEnabled = followPaymentSwitch(this.road);
  readonly step = computed(() => {
    if (this.road.isClosed()) return 'payment-disabled';
    const isAtPayment = this.addressStep() === 'confirm-payment' && this.request.isComplete();
    return isAtPayment ? 'confirm-payment' : 'write-question';
  });

  readonly payWithCard = this.road.action(async () => {
    const price = this.request.checkout.price();
    this.tellInEnglish(
      'ClickPayWithCardEn',
      `${price} lei (equivalent in EUR)`,
      `pay[${price} lei (equivalent in EUR)]`,
    );
    const sent = await this.road.pay(() => this.send());
    if (sent) await this.openConversation(sent);
  });

  readonly postFreeQuestion = this.road.action(async () => {
    const priceTotal = this.request.checkout.price();
    this.tellInEnglish(
      'ClickPostFreeQuestionEn',
      `${priceTotal} lei (equivalent in $)`,
      'post free question',
    );
    this.analytics.segmentTrack('Free Consultation Request', {
      title: this.request.value().title,
      priceTotal,
    });
    await this.openConversation(await this.send());
  });

  constructor() {
    this.sender.leaveIfSentEarlier(this.request.draftKey, (address) => {
      this.request.isBeingSent.set(true);
      void this.router.navigateByUrl(address);
    });
  }

  async open(): Promise<void> {
    this.analytics.log('Video Consultation');
    this.analytics.segmentTrack('Video Consultation', { doctorId: this.target.doctorId });
    this.forgetInAddress();
    await this.goTo('write-question');
  }

  async goToProvidePayment(): Promise<void> {
    const { title } = this.request.value();
    this.analytics.segmentTrack('Video Consultation Confirm', { title });
    this.analytics.log('Video Consultation Confirm');
    await this.goTo('confirm-payment');
  }

  goToAskQuestion(): void {
    this.location.back();
  }

  async goToWallet(): Promise<void> {
    await this.router.navigateByUrl('/profile/wallet');
  }

  /** Back to the page, past the steps that were taken. */
  leave(): void {
    const depth = depths[this.addressStep()];
    if (depth) this.location.historyGo(-depth);
    else void this.outlets.close('videoConsultation');
  }

  private async goTo(step: string): Promise<void> {
    await this.router.navigate([{ outlets: { videoConsultation: [step] } }], {
      queryParams: { free: null, myDoctor: null },
      queryParamsHandling: 'merge',
    });
  }

  /** The current entry of the history becomes the page without the request. */
  private forgetInAddress(): void {
    const address = this.router.parseUrl(this.router.url);
    delete address.root.children['videoConsultation'];
    delete address.queryParams['free'];
    delete address.queryParams['myDoctor'];
    this.location.replaceState(address.toString(), '', history.state);
  }

  private send(): Promise<CreateQuestionResult> {
    const parent = this.target.parent();
    return this.sender.send(this.request.value(), {
      doctorId: this.target.doctorId,
      parentId: this.target.parentId,
      parentIndex: parent && (parent.index ?? 0),
      saveCard: this.road.saveCard(),
      draftKey: this.request.draftKey,
    });
  }

  private async openConversation({ questionId, freeAnswer, freeQuestion }: CreateQuestionResult) {
    if (!questionId || !(freeAnswer || freeQuestion)) return this.leave();
    await this.router.navigateByUrl(`/conversations/${questionId}`, { replaceUrl: true });
  }

  private tellInEnglish(event: string, price: string, attempt: string): void {
    if (storedLanguage() !== 'en') return;
    this.analytics.log(event, price);
    this.analytics.logEvent(`Attempt to ${attempt} in English version for user[${this.accounts.userId()}]`);
  }
}
