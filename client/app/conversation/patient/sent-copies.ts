import { computed, inject } from '@angular/core';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { sentCopies } from '@model/rules/payments';
import { questionFilters } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';

/** How many of the patient's latest questions are searched for copies of the displayed question. */
const LATEST_QUESTIONS = 40;

/**
 * Loads the copies of the displayed question that were sent to doctors, once `isWanted()` is true. `all` also contains
 * the displayed question if it was sent.
 */
export function loadSentCopies(isWanted = () => true) {
  const { question } = inject(ConversationStore);
  const latest = subscribeTo('questions', () =>
    isWanted() ? [LATEST_QUESTIONS, questionFilters.PATIENT, ''] : null,
  );
  return {
    all: computed(() => sentCopies(Questions.all(), question())),
    isLoading: computed(() => isWanted() && !latest.ready() && !latest.isRefused()),
  };
}
