/*
 * Decides which screen of the wizard is shown and whether the question may go to payment or be
 * sent. Ordinary steps change both the step signal and the URL, while the screens for questions
 * that can't be sent follow from the order's obstacle and change only the signal. Sending is left
 * to the order's send action, which calls back for the checks, the analytics, the navigation and
 * the errors. The context must have a known entry when this service is created.
 */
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
import { currentTime } from '@app/data/clock';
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

/** The names of the steps, as they appear in the URL. */
type Step = 'schedule-meeting' | 'write-question' | 'confirm-payment';
/** Screens for questions that can't be sent. */
type DeadEnd = 'payment-disabled' | 'doctor-not-available';

@Injectable()
export class WizardFlow {
  private readonly dialog = inject(KvModalComponent);
  private readonly injector = inject(Injector);
  private readonly events = inject(WizardEvents);
  private readonly draftAutosave = inject(DraftAutosave);
  private readonly outlets = inject(FlowOutlets);
  private readonly router = inject(Router);
  private readonly context = inject(WizardContext);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly store = inject(WizardStore);
  private readonly order = this.store.order;

  /**
   * The first step depends on the kind of question and not on a step in the URL: a video meeting
   * starts with the calendar.
   */
  readonly step = signal<Step | DeadEnd>(
    this.context.entry!.isVideoMeeting ? 'schedule-meeting' : 'write-question',
  );
  /**
   * Set by the first check of the form. This class never sets it back to false.
   */
  readonly wasSubmitted = signal(false);
  /**
   * Follows the obstacle, so it becomes false again when the wizard clears the obstacle for a
   * newly chosen slot.
   */
  readonly intervalAlreadyBooked = computed(() => this.order.obstacle() === 'intervalAlreadyBooked');
  readonly isFinal = computed(() => !!this.order.reduction.chosen() && !this.order.obstacle());
  readonly paymentEnabled = followPaymentSwitch(this.order);

  /**
   * The callbacks read the state when they are called. `isFreeInRomanianOnly` and `attempt` are
   * calculated only once, when the service is created, so the parent question has to be loaded by
   * then.
   */
  readonly send = this.order.sendAction({
    isReady: () => this.isReady(),
    report: (bill) => this.events.sends(bill),
    open: (questionId, isFree) => {
      const isClarified = isFree && this.context.entry!.isFreeClarification;
      // After a clarification, the address is for example
      // "/conversations/Q1?fromFreeClarification=true". Other questions get no query.
      const query = isClarified ? '?fromFreeClarification=true' : '';
      return this.router.navigateByUrl(`/conversations/${questionId}${query}`);
    },
    close: () => this.close(),
    isFreeInRomanianOnly: !awaitsClarification(this.context.parent()),
    attempt: this.context.entry!.isFreeClarification ? undefined : 'Attemt',
    // Returns true for the two errors that are dealt with here and false for all others.
    showError: ({ error }) => {
      if (error === FILES_LOST) {
        this.goToForm();
        return true;
      }
      if (error !== 'Interval already booked') return false;
      // While this is set, continuing from the form leads back to the calendar instead of the
      // payment.
      this.order.obstacle.set('intervalAlreadyBooked');
      return true;
    },
  });

  constructor() {
    // Only the obstacle may trigger this effect. Without `untracked`, signals read while saving
    // the draft or changing the screen would run it again. Other obstacles, such as
    // "intervalAlreadyBooked", leave the current step open.
    effect(() => {
      const obstacle = this.order.obstacle();
      if (obstacle === 'paymentsOff') untracked(() => this.show('payment-disabled'));
      else if (obstacle === 'doctorUnavailable') {
        untracked(() => {
          this.draftAutosave.saveForNextDoctor();
          this.show('doctor-not-available');
        });
      }
    });
  }

  goTo(step: Step): void {
    // The screen changes at once and doesn't wait for the URL.
    this.show(step);
    void this.outlets.open('modal', step, { free: null, myDoctor: null });
  }

  /** Returns true if the form and the files are ready. Otherwise opens the form. */
  checkForm(): boolean {
    this.wasSubmitted.set(true);
    // Kept in a variable because it also selects the message below: if the form is complete, only
    // the files can be the problem.
    const isComplete = this.store.isComplete();
    if (isComplete && this.store.areFilesReady()) return true;
    this.goToForm();
    // Wait until the form has rendered its errors.
    const show = () => showErrors(this.store.form, this.dialog.modal);
    // If the step has just changed, its scroll to the top is registered in the `mixedReadWrite`
    // phase, which Angular runs before `read`, so the errors are shown last. The injector is
    // passed because this code runs outside an injection context.
    afterNextRender({ read: show }, { injector: this.injector });
    // An incomplete clarification gets no toast, only the errors in the form.
    if (isComplete) {
      this.toasts.warning(
        this.translate.instant('Unele fișiere încă se încarcă sau nu au putut fi încărcate.'),
        this.translate.instant('Așteaptă fișierele'),
      );
    } else if (!this.context.entry!.isFreeClarification) {
      this.toasts.error(
        this.translate.instant('Unul sau mai multe câmpuri nu au fost completate corect'),
        this.translate.instant('Eroare in formular!'),
      );
    }
    return false;
  }

  close(): void {
    this.dialog.hide();
  }

  private goToForm(): void {
    // If the form is already open, opening it again would needlessly move the focus and the scroll
    // position to its top.
    if (this.step() !== 'write-question') this.goTo('write-question');
  }

  /**
   * Starts with the reasons that no change in the form can remove, then checks the form, and
   * checks the time last. Each failed check tells the user why or sets an obstacle, and stops the
   * ones after it.
   */
  private isReady(): boolean {
    // Without a doctor, the question can't be sent.
    if (['', 'overview'].includes(this.context.doctorId())) {
      this.order.obstacle.set('failed');
      return false;
    }
    // A parent that already has a child was continued by another question in the meantime, so this
    // one can't follow it.
    if (this.context.entry!.isFollowUp && this.context.parent()?.childId) {
      this.toasts.error(
        this.translate.instant(
          'Conversația a continuat între timp cu o altă întrebare. O poți completa cu „Editează”. După răspuns, textul te așteaptă la „Scrie întrebare suplimentară”.',
        ),
      );
      return false;
    }
    // The clarification may have become pointless while it was being written. The message depends
    // on whether the payment was refunded.
    if (this.context.entry!.isFreeClarification && !awaitsClarification(this.context.parent())) {
      this.toasts.error(
        this.translate.instant(
          paymentIsRefunded(this.context.parent())
            ? 'Plata întrebării a fost restituită, iar doctorul nu mai așteaptă clarificări.'
            : 'Ai primit între timp răspunsul. Ce ai scris te așteaptă la „Scrie întrebare suplimentară”.',
        ),
      );
      return false;
    }
    if (!this.checkForm()) return false;
    const { interval } = this.store.videoMeetingDetails() ?? {};
    // A question without a chosen interval passes. The time is compared again because the slot may
    // have started since it was chosen, and such a slot is treated like a booked one.
    if (!interval || interval.startingTime > currentTime()) return true;
    this.order.obstacle.set('intervalAlreadyBooked');
    return false;
  }

  private show(step: Step | DeadEnd): void {
    this.step.set(step);
    // Scroll each new step to its top, and let screen readers start there.
    const { modal } = this.dialog;
    const startAtTop = () => {
      // A screen without a step name focuses the dialog itself. `preventScroll` leaves the
      // scrolling to the next line.
      (modal.querySelector<HTMLElement>('.step-name') ?? modal).focus({ preventScroll: true });
      modal.scrollTo({ top: 0 });
    };
    // The elements of the new step exist only after the next render, so focusing now would reach
    // the old screen.
    afterNextRender({ mixedReadWrite: startAtTop }, { injector: this.injector });
  }
}
