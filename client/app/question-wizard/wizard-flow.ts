import { Location } from '@angular/common';
import {
  afterNextRender,
  computed,
  effect,
  inject,
  Injectable,
  Injector,
  signal,
  untracked,
} from '@angular/core';
import { Router } from '@angular/router';
import { storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { isRefused } from '@app/data/unanswered';
import { goToCardProcessor } from '@app/payment/card-hand-off';
import { QuestionSender } from '@app/payment/question-sender';
import { FlowOutlets } from '@app/services/flow-outlets';
import { refusalNotice, userAction } from '@app/services/user-action';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { PlatformError } from '@model/ddp/messages';
import { FlagTypes } from '@model/tables/feature-flags';
import { WizardEvents } from './wizard-events';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

/** As the address names it. */
type Step = 'schedule-meeting' | 'write-question' | 'confirm-payment';
/** Where the wizard ends without a question. */
type DeadEnd = 'payment-disabled' | 'doctor-not-available';

/** How long readers of English wait to learn that free questions are not for them. */
const ENGLISH_REFUSAL_DELAY = 5000;

/** Leads through the steps, and sends the question at the end. */
@Injectable()
export class WizardFlow {
  private readonly dialog = inject(KvModalComponent);
  private readonly injector = inject(Injector);
  private readonly events = inject(WizardEvents);
  private readonly location = inject(Location);
  private readonly outlets = inject(FlowOutlets);
  private readonly router = inject(Router);
  private readonly sender = inject(QuestionSender);
  private readonly target = inject(WizardTarget);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly written = inject(WrittenQuestion);
  private readonly tellUnsent = refusalNotice();

  readonly step = signal<Step | DeadEnd>(
    this.target.entry!.isVideoMeeting ? 'schedule-meeting' : 'write-question',
  );
  private readonly paymentFlag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.PAYMENT.label);
  /** Undefined until it is known. */
  readonly paymentEnabled = computed(() => this.paymentFlag()?.active);
  readonly saveCard = signal(true);
  /** From the press until a refusal; what is accepted takes the patient away. */
  readonly isBusy = this.written.isBeingSent.asReadonly();
  /** Somebody else has paid for the chosen slot meanwhile. */
  readonly intervalAlreadyBooked = signal(false);
  readonly hasFailed = signal(false);

  readonly payWithCard = this.sending(async () => {
    if (!this.isDoctorOnline()) {
      this.toasts.error(this.translate.instant('Doctorul nu mai este disponibil'));
      return this.endAt('doctor-not-available');
    }
    this.events.paysByCard();
    if (!(await this.sender.paymentsAreOn())) return this.endAt('payment-disabled');
    const { mobilpay, hasToken, ...sent } = await this.send();
    if (!mobilpay) return this.openConversation(sent);
    // Who comes back from there finds the page alone. The wizard stays in sight until the page has gone.
    if (!hasToken) this.location.replaceState(this.addressWithoutWizard());
    goToCardProcessor(mobilpay);
  });

  readonly postFreeQuestion = this.sending(async () => {
    if (storedLanguage() === 'en') {
      this.events.wouldSendFreeInEnglish();
      await new Promise((resolve) => setTimeout(resolve, ENGLISH_REFUSAL_DELAY));
      this.written.isBeingSent.set(false);
      this.close();
      return alert('Unexpected error!');
    }
    this.events.sendsFree();
    await this.openConversation(await this.send());
  });

  readonly postFreeClarification = this.sending(async () => {
    this.events.sendsClarification();
    const { questionId } = await this.send();
    await this.leaveFor(`/conversations/${questionId}?fromFreeClarification=true`);
  });

  constructor() {
    void this.leaveIfSent();
    effect(() => {
      // Switched on again, payments don't take the reader out of the explanation.
      if (this.paymentEnabled() === false) untracked(() => this.endAt('payment-disabled'));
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

  /** The page was left while the question was on its way: it may have arrived. */
  private async leaveIfSent(): Promise<void> {
    const question = await this.sender.sentEarlier(this.written.draftKey);
    if (!question) return;
    this.written.isBeingSent.set(true);
    this.toasts.success(this.translate.instant('Întrebarea ta a fost deja trimisă.'));
    await this.leaveFor(`/conversations/${question._id}`);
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
      modal.focus({ preventScroll: true });
      modal.scrollTo({ top: 0 });
    };
    afterNextRender({ mixedReadWrite: startAtTop }, { injector: this.injector });
  }

  private sending(work: () => Promise<unknown>) {
    return userAction(
      async () => {
        // Over the list of doctors, with none of them chosen, there is nobody to ask.
        const isAddressed = !['', 'overview'].includes(this.target.doctorId());
        this.hasFailed.set(!isAddressed);
        if (!isAddressed) return;
        this.intervalAlreadyBooked.set(false);
        this.written.isBeingSent.set(true);
        await work();
      },
      (error) => this.tellRefusal(error),
    );
  }

  private send(): Promise<CreateQuestionResult> {
    const parent = this.target.parent();
    return this.sender.send(this.written.question(), {
      doctorId: this.target.doctorId(),
      parentId: this.target.parentId,
      parentIndex: parent && (parent.index ?? 0),
      saveCard: this.saveCard(),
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

  private tellRefusal(error: PlatformError): void {
    this.written.isBeingSent.set(false);
    if (error.error === 'Interval already booked') {
      this.intervalAlreadyBooked.set(true);
      this.written.videoMeetingDetails.update((details) => details && { ...details, interval: null });
    } else if (isRefused(error)) this.hasFailed.set(true);
    else this.tellUnsent(error);
  }

  private isDoctorOnline(): boolean {
    const doctor = this.target.doctor();
    if (!doctor) return true;
    return this.target.isPractice ? !!doctor.virtualPractice?.status : doctor.status === 'green';
  }

  private addressWithoutWizard(): string {
    const address = this.router.parseUrl(this.router.url);
    delete address.root.children['modal'];
    return address.toString();
  }
}
