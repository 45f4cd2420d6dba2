/*
 * Offers a patient the next step in a conversation: a further question, a clarification or a video
 * meeting, with the price that applies. Computed signals derive everything from the store's
 * question, the doctor's profile and the current time, so offers and prices change when the
 * conversation expires. The methods write and meet turn that state into a state of the question
 * form, which opens in the modal outlet. Unsent text from that form is read back from the drafts.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Params, Router } from '@angular/router';
import { liveTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConversationExpiryTimePipe } from '@app/pipes/conversation-expiry-time.pipe';
import { unsentFollowUp } from '@app/question-wizard/question-draft';
import { Drafts } from '@app/services/drafts';
import { FlowOutlets } from '@app/services/flow-outlets';
import { conversationHasExpired } from '@model/rules/conversation-expiry';
import { awaitsClarification } from '@model/rules/awaited-answers';
import { doctorName } from '@model/rules/doctor-title';
import { calculateBill } from '@model/rules/bill';
import { PricingContext, continuesConversation, questionLines, tariffOf } from '@model/rules/price-lines';
import { doctorToAsk, takesQuestions } from '@model/rules/question-doctors';
import { ConversationStore } from '../conversation-store';
import { UnsentText } from '../unsent-text';

/**
 * While a clarification is awaited, the host gets the foot-bar class, which changes its padding
 * and removes the margin around the buttons.
 */
@Component({
  selector: 'follow-up',
  templateUrl: './follow-up.html',
  styleUrl: './patient-panel.css',
  styles: `
    :host(.foot-bar) {
      padding-block: 0.75rem;
    }
    :host(.foot-bar) > .ways {
      margin: 0;
    }
  `,
  host: { class: 'not-printed', '[class.foot-bar]': 'isClarification()' },
  imports: [ConversationExpiryTimePipe, TranslatePipe, UnsentText],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FollowUp {
  protected readonly store = inject(ConversationStore);
  private readonly drafts = inject(Drafts);
  private readonly flows = inject(FlowOutlets);
  private readonly router = inject(Router);
  private readonly now = liveTime();

  protected readonly doctorId = computed(() => doctorToAsk(this.store.question()) ?? '');
  /**
   * Stays undefined until there is an answer, which also keeps expires and offersMeeting false. It
   * reads isAnswered, declared below, which works because a computed runs only when it is first
   * read.
   */
  private readonly doctor = computed(() =>
    this.isAnswered() ? this.store.profileOf(this.doctorId()) : undefined,
  );
  protected readonly isAnswered = computed(() => !!this.store.question().answers?.length);
  protected readonly names = computed(() => {
    const { answers, assignedDoctors = [] } = this.store.question();
    // The doctor who wrote the last answer is the one who waits for the clarification, and may
    // differ from doctorToAsk. The assertions rely on awaitsClarification being true only if there
    // is an answer.
    const asking = this.isClarification() && answers!.at(-1)!.doctorId;
    // Example: if a second doctor answered last and awaits a clarification, that doctor is named.
    // In other answered conversations it is the doctor to ask, and before an answer, all assigned
    // doctors.
    const doctorIds = this.isAnswered()
      ? [asking || this.doctorId()]
      : assignedDoctors.map(({ doctorId }) => doctorId);
    // Drops empty names, so the template gets no gaps for profiles without one.
    return doctorIds.map((doctorId) => doctorName(this.store.profileOf(doctorId))).filter(Boolean);
  });
  protected readonly isClarification = computed(() => awaitsClarification(this.store.question()));
  /**
   * Without scheduledEvents in the store, conversations don't expire, whatever their age.
   */
  protected readonly isExpired = computed(
    () =>
      this.isAnswered() &&
      !!this.store.scheduledEvents() &&
      conversationHasExpired(this.store.question(), this.now()),
  );
  /**
   * True while an expiry still lies ahead and matters to the patient. It can't be true together
   * with isExpired, but both can be false, as for a question in a virtual practice that hasn't
   * expired.
   */
  protected readonly expires = computed(
    () =>
      !!this.store.scheduledEvents() &&
      !!this.doctor() &&
      !this.isExpired() &&
      !this.store.question().type?.isForVirtualPractice &&
      !this.isClarification(),
  );
  /**
   * Needs both the store's general switch for video meetings and the doctor's own offer. Whether
   * the doctor takes questions now is a separate matter, decided by canMeet.
   */
  protected readonly offersMeeting = computed(
    () => !this.isClarification() && !!this.store.videoMeetings() && !!this.doctor()?.videoMeeting,
  );
  protected readonly canMeet = computed(() => takesQuestions(this.doctor()));

  protected readonly unsentText = computed(() => {
    // Closing the question form is a navigation: read the draft again after it.
    this.router.currentNavigation();
    return unsentFollowUp(this.drafts, this.store.questionId);
  });

  /**
   * The price, the later price and the reduction all use this one context, so they can't disagree
   * about the doctor or the time. As it contains the clock, they are reckoned again as time
   * passes.
   */
  private readonly pricing = computed((): PricingContext => ({
    doctorId: this.doctorId(),
    doctor: Users.get(this.doctorId())?.doctorProfile,
    parent: this.store.question(),
    conversationsExpire: !!this.store.scheduledEvents(),
    now: this.now(),
  }));
  /** The doctor's id if the next question goes to the doctor's own practice. */
  private readonly myDoctor = computed(() =>
    this.store.continuesInPractice(this.doctorId()) ? this.doctorId() : undefined,
  );
  /** The current price of the next question, in lei. */
  protected readonly price = computed(
    () =>
      calculateBill(questionLines({ isFollowUp: true, isVirtualPractice: !!this.myDoctor() }, this.pricing()))
        .total,
  );
  /** The price of the next question after the conversation has expired, in lei. */
  protected readonly laterPrice = computed(() => tariffOf(this.pricing()).basePrice);
  /**
   * Clarifications, questions to the doctor's own practice and doctors who answer for free are
   * ruled out first. For the rest, the price rules decide whether the next question still
   * continues this conversation.
   */
  protected readonly isReduced = computed(
    () =>
      !this.isClarification() &&
      !this.myDoctor() &&
      !this.pricing().doctor?.freeAnswer &&
      continuesConversation({ isFollowUp: true }, this.pricing()),
  );

  constructor() {
    // Asks for the profile that pricing looks up in Users. The id is read inside the function,
    // since it can change with the question.
    subscribeTo('doctorProfiles', () => [[this.doctorId()]]);
  }

  protected write(): void {
    const myDoctor = this.myDoctor();
    // The order matters: a doctor who answers for free comes first, even if a clarification is
    // awaited too. Only the last branch, for an ordinary question, marks the form as not free.
    if (this.doctor()?.freeAnswer) this.open('open-free-followup-modal');
    else if (this.isClarification()) this.open('open-free-clarification-modal', { myDoctor });
    else this.open('open-followup-modal', { free: false, myDoctor });
  }

  protected meet(): void {
    this.open('open-video-meeting-modal-followup', { free: false, myDoctor: this.myDoctor() });
  }

  private open(state: string, query: Params = {}): void {
    void this.flows.open('modal', state, query);
  }
}
