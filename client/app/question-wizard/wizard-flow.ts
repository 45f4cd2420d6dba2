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
import { TranslateService } from '@app/i18n/translate.service';
import { showErrors } from '@app/kit/form/form-rules';
import { KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { followPaymentSwitch } from '@app/payment/payment-flow';
import { FlowOutlets } from '@app/services/flow-outlets';
import { awaitsClarification } from '@model/rules/awaited-answers';
import { paymentIsRefunded } from '@model/rules/payments';
import { DraftAutosave } from './draft-autosave';
import { WizardEvents } from './wizard-events';
import { WizardContext } from './wizard-context';
import { FILES_LOST, WizardStore } from './wizard-store';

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
  private readonly kept = inject(DraftAutosave);
  private readonly outlets = inject(FlowOutlets);
  private readonly router = inject(Router);
  private readonly target = inject(WizardContext);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly written = inject(WizardStore);
  private readonly order = this.written.order;

  readonly step = signal<Step | DeadEnd>(
    this.target.entry!.isVideoMeeting ? 'schedule-meeting' : 'write-question',
  );
  /** The patient has tried to go on: what is missing is told. */
  readonly isChecked = signal(false);
  /** Somebody else has paid for the chosen slot meanwhile. */
  readonly intervalAlreadyBooked = computed(() => this.order.obstacle() === 'intervalAlreadyBooked');
  /** A lowered price holds for the question as it stands, unless that can't be sent. */
  readonly isFinal = computed(() => !!this.order.reduction.chosen() && !this.order.obstacle());
  /** Undefined until it is known. */
  readonly paymentEnabled = followPaymentSwitch(this.order);

  readonly send = this.order.sendAction({
    isReady: () => this.isReady(),
    report: (bill) => this.events.sends(bill),
    open: (questionId, isFree) => {
      const isClarified = isFree && this.target.entry!.isFreeClarification;
      return this.leaveFor(`/conversations/${questionId}${isClarified ? '?fromFreeClarification=true' : ''}`);
    },
    close: () => this.close(),
    // What the doctor has asked for is taken in every language.
    isFreeInRomanianOnly: !awaitsClarification(this.target.parent()),
    attempt: this.target.entry!.isFreeClarification ? undefined : 'Attemt',
    tellRefusal: ({ error }) => {
      if (error === FILES_LOST) {
        this.goToForm();
        return true;
      }
      if (error !== 'Interval already booked') return false;
      this.order.obstacle.set('intervalAlreadyBooked');
      this.written.videoMeetingDetails.update((details) => details && { ...details, interval: null });
      return true;
    },
  });

  constructor() {
    effect(() => {
      const obstacle = this.order.obstacle();
      if (obstacle === 'closed') untracked(() => this.show('payment-disabled'));
      else if (obstacle === 'doctorUnavailable') {
        untracked(() => {
          this.kept.leaveToOthers();
          this.show('doctor-not-available');
        });
      }
    });
  }

  goTo(step: Step): void {
    this.show(step);
    // What the wizard was opened with needn't stay in the address.
    void this.outlets.open('modal', step, { free: null, myDoctor: null });
  }

  /** What was written can be sent. Otherwise shows what is wrong, and takes the patient there. */
  isInOrder(): boolean {
    this.isChecked.set(true);
    const isComplete = this.written.isComplete();
    if (isComplete && this.written.areFilesReady()) return true;
    this.goToForm();
    // What is missing besides fields is told from the next render on.
    const show = () => showErrors(this.written.form, this.dialog.modal);
    afterNextRender({ read: show }, { injector: this.injector });
    if (isComplete) {
      this.toasts.warning(
        this.translate.instant('Unele fișiere încă se încarcă sau nu au putut fi încărcate.'),
        this.translate.instant('Așteaptă fișierele'),
      );
    } else if (!this.target.entry!.isFreeClarification) {
      this.toasts.error(
        this.translate.instant('Unul sau mai multe câmpuri nu au fost completate corect'),
        this.translate.instant('Eroare in formular!'),
      );
    }
    return false;
  }

  /** The wizard goes with the page over which it stands, once the other one is here. */
  async leaveFor(address: string): Promise<void> {
    if (!(await this.router.navigateByUrl(address))) this.close();
  }

  close(): void {
    this.dialog.hide();
  }

  private goToForm(): void {
    if (this.step() !== 'write-question') this.goTo('write-question');
  }

  private isReady(): boolean {
    // Over the list of doctors, with none of them chosen, there is nobody to ask.
    if (['', 'overview'].includes(this.target.doctorId())) {
      this.order.obstacle.set('failed');
      return false;
    }
    if (this.target.entry!.isFollowUp && this.target.parent()?.childId) {
      this.toasts.error(
        this.translate.instant('Conversația a continuat între timp cu o altă întrebare. Scrie de acolo.'),
      );
      return false;
    }
    if (this.target.entry!.isFreeClarification && !awaitsClarification(this.target.parent())) {
      this.toasts.error(
        this.translate.instant(
          paymentIsRefunded(this.target.parent())
            ? 'Plata întrebării a fost restituită, iar doctorul nu mai așteaptă clarificări.'
            : 'Ai primit între timp răspunsul. Ce ai scris te așteaptă la „Scrie întrebare suplimentară”.',
        ),
      );
      return false;
    }
    return this.isInOrder();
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
}
