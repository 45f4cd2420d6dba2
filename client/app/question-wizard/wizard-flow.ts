import { afterNextRender, effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { followPaymentSwitch, PaymentRoad } from '@app/payment/payment-road';
import { QuestionSender } from '@app/payment/question-sender';
import { FlowOutlets } from '@app/services/flow-outlets';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import { WizardEvents } from './wizard-events';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** As the address names it. */
type Step = 'schedule-meeting' | 'write-question' | 'confirm-payment';
/** Where the wizard ends without a question. */
type DeadEnd = 'payment-disabled' | 'doctor-not-available';

/** Leads through the steps, and sends the question at the end. */
@Injectable()
export class WizardFlow {
  private readonly dialog = inject(KvModalComponent);
  private readonly injector = inject(Injector);
  private readonly events = inject(WizardEvents);
  private readonly outlets = inject(FlowOutlets);
  private readonly router = inject(Router);
  private readonly sender = inject(QuestionSender);
  private readonly target = inject(WizardTarget);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly written = inject(WrittenQuestion);

  readonly step = signal<Step | DeadEnd>(
    this.target.entry!.isVideoMeeting ? 'schedule-meeting' : 'write-question',
  );
  /** Somebody else has paid for the chosen slot meanwhile. */
  readonly intervalAlreadyBooked = signal(false);
  readonly road = new PaymentRoad({
    isBusy: this.written.isBeingSent,
    tellRefusal: ({ error }) => {
      if (error !== 'Interval already booked') return false;
      this.intervalAlreadyBooked.set(true);
      this.written.videoMeetingDetails.update((details) => details && { ...details, interval: null });
      return true;
    },
  });
  /** Undefined until it is known. */
  readonly paymentEnabled = followPaymentSwitch(this.road);

  readonly payWithCard = this.sending(async () => {
    if (!this.isDoctorOnline()) {
      this.toasts.error(this.translate.instant('Doctorul nu mai este disponibil'));
      return this.endAt('doctor-not-available');
    }
    this.events.paysByCard();
    const sent = await this.road.pay(() => this.send());
    if (sent) await this.openConversation(sent);
  });

  readonly postFreeQuestion = this.sending(async () => {
    if (storedLanguage() === 'en') this.events.wouldSendFreeInEnglish();
    if (await this.road.refusesInEnglish(() => this.close())) return;
    this.events.sendsFree();
    await this.openConversation(await this.send());
  });

  readonly postFreeClarification = this.sending(async () => {
    this.events.sendsClarification();
    const { questionId } = await this.send();
    await this.leaveFor(`/conversations/${questionId}?fromFreeClarification=true`);
  });

  constructor() {
    this.sender.leaveIfSentEarlier(this.written.draftKey, (address) => {
      this.written.isBeingSent.set(true);
      void this.leaveFor(address);
    });
    effect(() => {
      if (this.road.isClosed()) untracked(() => this.endAt('payment-disabled'));
    });
  }

  goTo(step: Step): void {
    this.show(step);
    // What the wizard was opened with needn't stay in the address.
    void this.outlets.open('modal', step, { free: null, myDoctor: null });
  }

  /** The wizard goes with the page over which it stands, once the other one is here. */
  async leaveFor(address: string): Promise<void> {
    if (!(await this.router.navigateByUrl(address))) this.close();
  }

  close(): void {
    this.dialog.hide();
  }

  private endAt(place: DeadEnd): void {
    this.written.isBeingSent.set(false);
    this.show(place);
  }

  private show(step: Step | DeadEnd): void {
    this.step.set(step);
    // Readers of every kind begin each step at its top.
    const { modal } = this.dialog;
    const startAtTop = () => {
      (modal.querySelector<HTMLElement>('.step-name') ?? modal).focus({ preventScroll: true });
      modal.scrollTo({ top: 0 });
    };
    afterNextRender({ mixedReadWrite: startAtTop }, { injector: this.injector });
  }

  private sending(work: () => Promise<unknown>) {
    return this.road.action(async () => {
      // Over the list of doctors, with none of them chosen, there is nobody to ask.
      if (['', 'overview'].includes(this.target.doctorId())) return this.road.stop(true);
      this.intervalAlreadyBooked.set(false);
      await work();
    });
  }

  private send(): Promise<CreateQuestionResult> {
    const parent = this.target.parent();
    return this.sender.send(this.written.question(), {
      doctorId: this.target.doctorId(),
      parentId: this.target.parentId,
      parentIndex: parent && (parent.index ?? 0),
      saveCard: this.road.saveCard(),
      draftKey: this.written.draftKey,
    });
  }

  private async openConversation({
    questionId,
    freeAnswer,
    freeQuestion,
  }: CreateQuestionResult): Promise<void> {
    if (questionId && (freeAnswer || freeQuestion || this.target.doctor()?.freeAnswer)) {
      return this.leaveFor(`/conversations/${questionId}`);
    }
    this.close();
  }

  private isDoctorOnline(): boolean {
    const doctor = this.target.doctor();
    if (!doctor) return true;
    return this.target.isPractice ? !!doctor.virtualPractice?.status : doctor.status === 'green';
  }
}
