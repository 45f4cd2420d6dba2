/*
 * Hosts the steps of asking a question: choosing a time for a video meeting, writing, and paying.
 * The services in its providers are created anew for each wizard, so the form, the draft, the
 * attachments and the current step are shared with its child components and end with it.
 * WizardFlow holds the step, and the methods here check what the next step needs before they ask
 * it to move on. WizardContext isn't among the providers, so it has to be provided further up.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject } from '@angular/core';
import { currentTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BusyDirective } from '@app/kit/busy';
import { Toasts } from '@app/kit/toast/toasts';
import { PaymentDisabled } from '@app/payment/payment-disabled';
import { PaymentObstacle } from '@app/payment/payment-obstacle';
import { VideoMeetingCalendarComponent } from '@app/video-meetings/video-meeting-calendar';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { CheckoutStep } from './checkout-step';
import { DraftAutosave } from './draft-autosave';
import { QuestionAttachments } from './question-attachments';
import { QuestionChecklistComponent } from './question-checklist';
import { QuestionInterpretations } from './question-interpretations';
import { QuestionPreviewComponent } from './question-preview';
import { WizardEvents } from './wizard-events';
import { WizardFlow } from './wizard-flow';
import { WizardContext } from './wizard-context';
import { WriteStep } from './write-step';
import { WizardStore } from './wizard-store';

@Component({
  selector: 'question-wizard',
  templateUrl: './question-wizard.html',
  styleUrl: './question-wizard.css',
  providers: [
    QuestionAttachments,
    QuestionInterpretations,
    WizardStore,
    DraftAutosave,
    WizardEvents,
    WizardFlow,
  ],
  imports: [
    BusyDirective,
    TranslatePipe,
    CheckoutStep,
    PaymentDisabled,
    PaymentObstacle,
    QuestionChecklistComponent,
    QuestionPreviewComponent,
    VideoMeetingCalendarComponent,
    WriteStep,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionWizard {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly events = inject(WizardEvents);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  protected readonly draftAutosave = inject(DraftAutosave);
  protected readonly flow = inject(WizardFlow);
  protected readonly context = inject(WizardContext);
  protected readonly store = inject(WizardStore);

  /**
   * Undefined for the payment step and for the screens of questions that can't be sent, because
   * they have no name here.
   */
  protected readonly stepName = computed(() => {
    const names: Partial<Record<string, string>> = {
      'schedule-meeting': 'Ziua consultației',
      'write-question': 'Scrie întrebare',
    };
    return names[this.flow.step()];
  });
  /**
   * A clarification never reads the bill here. Otherwise a bill total of 50 gives "Total - 50
   * lei". The entry is asserted, so the wizard must only be created for a known kind of question.
   */
  protected readonly total = computed(() =>
    this.context.entry!.isFreeClarification
      ? this.translate.instant('Gratuit')
      : `Total - ${this.store.order.bill().total} lei`,
  );

  constructor() {
    this.events.opened();
  }

  /** Returns true if closing the wizard would lose files that aren't uploaded yet. */
  hasFilesToSend(): boolean {
    // Once the order is sent, the result is false whatever the state of the files.
    return !this.store.areFilesReady() && !this.store.order.sender.sent();
  }

  protected chooseSlot(details: VideoMeetingDetails): void {
    // Removes the error that goToAskQuestion may have shown, since the choice has answered it.
    this.toasts.clear();
    this.store.videoMeetingDetails.set(details);
  }

  protected goToAskQuestion(): void {
    const start = this.store.videoMeetingDetails()?.interval?.startingTime;
    // A slot can pass while the wizard is open. One that starts exactly now is refused too, in the
    // same way as no choice at all.
    if (start && start > currentTime()) {
      // An obstacle left from an earlier slot would make goToProvidePayment send the user back to
      // the calendar despite the new choice.
      this.store.order.obstacle.set(undefined);
      return this.flow.goTo('write-question');
    }
    this.toasts.error(
      this.translate.instant('Vă rugăm să alegeți un interval orar dintre cele afișate.'),
      this.translate.instant('Niciun interval ales!'),
    );
    this.element.querySelector('video-meeting-calendar .slots')?.scrollIntoView();
  }

  protected goToProvidePayment(): void {
    // On failure, checkForm has already opened the form and shown the errors, so there is nothing
    // left to do here.
    if (!this.flow.checkForm()) return;
    if (this.flow.intervalAlreadyBooked()) return this.flow.goTo('schedule-meeting');
    // Must come before the report below, which reads the selected options and the total from the
    // store.
    this.store.deselectEmptyOptions();
    // Close old toasts, because they could cover the payment button.
    this.toasts.clear();
    this.events.confirms();
    this.flow.goTo('confirm-payment');
  }
}
