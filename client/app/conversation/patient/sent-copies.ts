import { computed, inject } from '@angular/core';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { sentCopies } from '@model/rules/payments';
import { questionFilters } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';

/** How many of the patient's latest questions are searched for copies of the displayed question. */
const LATEST_QUESTIONS = 40;

/** Once `isWanted()` is true, loads the copies of the displayed question that were sent to doctors. */
export function loadSentCopies(isWanted = () => true) {
  const { question } = inject(ConversationStore);
  const latest = subscribeTo('questions', () =>
    isWanted() ? [LATEST_QUESTIONS, questionFilters.PATIENT, ''] : null,
  );
  return {
    all: computed(() => sentCopies(Questions.all(), question()).filter(({ _id }) => _id !== question()._id)),
    isLoading: computed(() => isWanted() && !latest.ready() && !latest.isRefused()),
  };
}
