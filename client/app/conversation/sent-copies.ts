import { computed, inject, Injectable, signal } from '@angular/core';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { creationTime, matchesOrder } from '@app/payment/order-sender';
import { isEqual } from '@model/ddp/ejson';
import { awaitsPayment, paymentIsSuccessful, sentCopies } from '@model/rules/payments';
import { DAY } from '@model/tables/durations';
import { DEFAULT_PAGE_SIZE, questionFilters } from '@model/tables/limits';
import { ConversationStore } from './conversation-store';

/** Finds copies of the displayed question that were sent to doctors. Copies with a follow-up may be missing. */
@Injectable()
export class SentCopies {
  private readonly store = inject(ConversationStore);
  private readonly question = this.store.question;

  private readonly wasRequested = signal(false);
  private readonly isNeeded = computed(() => this.wasRequested() || awaitsPayment(this.question()));
  private readonly latest = subscribeTo('questions', () =>
    this.isNeeded() ? [DEFAULT_PAGE_SIZE, questionFilters.PATIENT, ''] : null,
  );
  readonly isLoading = computed(() => this.isNeeded() && !this.latest.ready() && !this.latest.isRefused());

  private readonly sent = computed(() => sentCopies(Questions.all(), this.question()));
  /** True if the question itself or a copy was sent. */
  readonly isAnySent = computed(() => this.sent().length > 0);
  readonly others = computed(() => this.sent().filter(({ _id }) => _id !== this.question()._id));
  /** An identical question that was sent to the same doctor, written later or up to a day earlier. */
  readonly sentAgain = computed(() => {
    const { _id, title, description, patientDetails, videoMeetingDetails, chosenDoctor } = this.question();
    const slot = videoMeetingDetails?.interval;
    const isSame = matchesOrder(
      { title, description, ...patientDetails, isVideoMeeting: !!slot },
      { doctorId: chosenDoctor!, parent: this.store.previousQuestions().at(-1) },
      creationTime(this.question()) - DAY,
    );
    return Questions.findOne(
      (other) =>
        other._id !== _id &&
        paymentIsSuccessful(other) &&
        isSame(other) &&
        isEqual(other.videoMeetingDetails?.interval?.startingTime, slot?.startingTime),
    );
  });

  /** Loads the patient's latest questions. If the displayed question is unpaid, they load without this call. */
  load(): void {
    this.wasRequested.set(true);
  }
}
