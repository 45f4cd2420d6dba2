import { computed, inject } from '@angular/core';
import { Questions } from '@app/data/collections';
import { methodResources } from '@app/data/method-resource';
import { subscribeTo } from '@app/data/subscribe-to';
import { creationTime, matchesOrder } from '@app/payment/question-sender';
import { paymentIsSuccessful, sentCopies } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';
import { DAY } from '@model/tables/durations';
import { questionFilters } from '@model/tables/limits';
import { ConversationStore } from './conversation-store';

/** How many of the patient's latest questions are searched for copies of the displayed question. */
const LATEST_QUESTIONS = 40;

/** Once `isWanted()` is true, loads the copies of the displayed question that were sent to doctors. */
export function loadSentCopies(isWanted = () => true) {
  const { question, previousQuestions } = inject(ConversationStore);
  const latest = subscribeTo('questions', () =>
    isWanted() ? [LATEST_QUESTIONS, questionFilters.PATIENT, ''] : null,
  );
  // Lists contain only the last question of each conversation. All questions of a conversation have the same title.
  const earlierQuestions = methodResources('getPreviousQuestions');
  const continued = computed(() =>
    [...Questions.all()]
      .filter(({ index, title }) => isWanted() && index && isSameText(title, question().title))
      .map(({ baseId, index }) => earlierQuestions(baseId!, index!)),
  );
  const questions = computed(() => [
    ...Questions.all(),
    ...continued().flatMap((earlier) => earlier.value() ?? []),
  ]);
  return {
    all: computed(() => sentCopies(questions(), question()).filter(({ _id }) => _id !== question()._id)),
    /** An identical question that was sent to the same doctor, written later or up to a day earlier. */
    sentAgain: computed(() => {
      const { _id, title, description, patientDetails, videoMeetingDetails, chosenDoctor } = question();
      const isSame = matchesOrder(
        { title, description, ...patientDetails, videoMeetingDetails },
        { doctorId: chosenDoctor!, parent: previousQuestions().at(-1) },
        creationTime(question()) - DAY,
      );
      return questions().find((other) => other._id !== _id && paymentIsSuccessful(other) && isSame(other));
    }),
    isLoading: computed(
      () =>
        isWanted() &&
        ((!latest.ready() && !latest.isRefused()) || continued().some((earlier) => earlier.isLoading())),
    ),
  };
}
