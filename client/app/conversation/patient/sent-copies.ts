import { computed, inject } from '@angular/core';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { creationTime, matchesOrder } from '@app/payment/question-sender';
import { paymentIsSuccessful, sentCopies } from '@model/rules/payments';
import { DAY } from '@model/tables/durations';
import { questionFilters } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';

/** How many of the patient's latest questions are searched for copies of the displayed question. */
const LATEST_QUESTIONS = 40;

/** Once `isWanted()` is true, loads the copies of the displayed question that were sent to doctors. */
export function loadSentCopies(isWanted = () => true) {
  const { question, previousQuestions } = inject(ConversationStore);
  const latest = subscribeTo('questions', () =>
    isWanted() ? [LATEST_QUESTIONS, questionFilters.PATIENT, ''] : null,
  );
  return {
    all: computed(() => sentCopies(Questions.all(), question()).filter(({ _id }) => _id !== question()._id)),
    /** The same question, if the patient sent it to the same doctor again, or up to a day before. */
    sentAgain: computed(() => {
      const { _id, title, description, patientDetails, videoMeetingDetails, chosenDoctor } = question();
      const isSame = matchesOrder(
        { title, description, ...patientDetails, videoMeetingDetails },
        { doctorId: chosenDoctor!, parent: previousQuestions().at(-1) },
        creationTime(question()) - DAY,
      );
      return Questions.findOne((other) => other._id !== _id && paymentIsSuccessful(other) && isSame(other));
    }),
    isLoading: computed(() => isWanted() && !latest.ready() && !latest.isRefused()),
  };
}
