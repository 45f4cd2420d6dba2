/*
 * Moves the consultation dialog between its steps by changing the browser's address instead of
 * storing a current step. The `state` route parameter flows into `addressStep`, and `step`
 * combines it with the order's obstacle and the completeness of the form to decide what is shown.
 * The navigation methods change the router outlet or the history, and the new address comes back
 * through `params`. Closing counts history entries, so it relies on `open()` having put the first
 * step directly above a page address without the dialog.
 */
import { Location } from '@angular/common';
import { computed, effect, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { followPaymentSwitch } from '@app/payment/payment-flow';
import { AnalyticsService } from '@app/services/analytics.service';
import { FlowOutlets } from '@app/services/flow-outlets';
import { ConsultationRequest } from './consultation-request';
import { ConsultationTarget } from './consultation-target';

/** How many pages the browser must go back to close the dialog. */
const depths: Partial<Record<string, number>> = { 'write-question': 1, 'confirm-payment': 2 };

@Injectable()
export class ConsultationFlow {
  private readonly analytics = inject(AnalyticsService);
  private readonly location = inject(Location);
  private readonly outlets = inject(FlowOutlets);
  private readonly request = inject(ConsultationRequest);
  private readonly order = this.request.order;
  private readonly router = inject(Router);
  private readonly target = inject(ConsultationTarget);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });
  private readonly addressStep = computed(() => this.params().get('state') ?? '');

  readonly paymentEnabled = followPaymentSwitch(this.order);
  /**
   * An obstacle of 'paymentsOff' wins over the address. An address of 'confirm-payment' with an
   * incomplete form still gives 'write-question', so the payment step isn't shown for the moment
   * before the constructor's effect goes back.
   */
  readonly step = computed(() => {
    if (this.order.obstacle() === 'paymentsOff') return 'payment-disabled';
    const isAtPayment = this.addressStep() === 'confirm-payment' && this.request.isComplete();
    return isAtPayment ? 'confirm-payment' : 'write-question';
  });

  readonly send = this.order.sendAction({
    isReady: () => {
      const isReady = this.request.isReady();
      if (!isReady) this.toasts.error(this.translate.instant('Alege o oră care nu a trecut încă.'));
      return isReady;
    },
    report: ({ total }) => {
      if (!total) this.analytics.segmentTrack('Free Consultation Request', { priceTotal: total });
    },
    // Replaces the history entry of the payment step, so that Back from the conversation doesn't
    // return to it.
    open: (questionId) => this.router.navigateByUrl(`/conversations/${questionId}`, { replaceUrl: true }),
    close: () => this.leave(),
    attempt: 'Attempt',
  });

  constructor() {
    // Return to the form if the request is incomplete.
    const isAhead = computed(() => this.addressStep() === 'confirm-payment' && !this.request.isComplete());
    effect(() => {
      if (isAhead()) this.goToAskQuestion();
    });
  }

  async open(): Promise<void> {
    this.analytics.log('Video Consultation');
    this.analytics.segmentTrack('Video Consultation', { doctorId: this.target.doctorId });
    // Must come before the navigation: it cleans the current history entry, above which
    // 'write-question' is then added.
    this.removeDialogFromUrl();
    await this.goTo('write-question');
  }

  async goToProvidePayment(): Promise<void> {
    this.analytics.segmentTrack('Video Consultation Confirm', {});
    this.analytics.logToGoogleAnalytics('Video Consultation Confirm');
    this.analytics.logEvent('Video Consultation Confirm', this.request.value().title);
    // `step` checks the obstacle first, so an old 'paymentsOff' would hide the payment step.
    this.order.obstacle.set(undefined);
    await this.goTo('confirm-payment');
  }

  goToAskQuestion(): void {
    this.location.back();
  }

  leave(): void {
    // At 'confirm-payment' the depth is 2, so the browser goes back past the payment step and the
    // form. A state without an entry has no known depth, and its outlet is closed instead.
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

  private removeDialogFromUrl(): void {
    const address = this.router.parseUrl(this.router.url);
    delete address.root.children['videoConsultation'];
    delete address.queryParams['free'];
    delete address.queryParams['myDoctor'];
    // Passing `history.state` keeps the state object of this history entry, which would otherwise
    // be overwritten.
    this.location.replaceState(address.toString(), '', history.state);
  }
}
