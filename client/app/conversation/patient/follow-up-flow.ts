import { computed, inject } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { FlowOutlets } from '@app/services/flow-outlets';
import { awaitsClarification } from '@model/rules/listed-questions';
import { reckon } from '@model/rules/order';
import { Asked, continuesConversation, questionLines, tariffOf } from '@model/rules/order-lines';
import { goesOnInPractice } from '@model/rules/question-doctors';
import { ConversationStore } from '../conversation-store';

/** Yields the ways on from the open question, each a state of the question wizard, and what it costs there. */
export function followUpFlow() {
  const flows = inject(FlowOutlets);
  const store = inject(ConversationStore);
  const now = movingTime();

  /** Whom the wizard asks. */
  const doctorId = computed(() => {
    const { answers, chosenDoctor = '' } = store.question();
    return answers?.[0]?.doctorId ?? chosenDoctor;
  });
  subscribeTo('doctorProfiles', () => [[doctorId()]]);
  const asked = computed((): Asked => ({
    doctorId: doctorId(),
    doctor: Users.get(doctorId())?.doctorProfile,
    parent: store.question(),
    conversationsExpire: !!store.scheduledEvents(),
    now: now(),
  }));
  /** Of a question that was asked through a practice page: its doctor, at whose prices it goes on. */
  const myDoctor = () => (goesOnInPractice(store.question(), asked().doctor) ? doctorId() : undefined);

  return {
    /** Lei, for now. */
    price: computed(
      () => reckon(questionLines({ isFollowUp: true, isVirtualPractice: !!myDoctor() }, asked())).total,
    ),
    /** Lei, once the conversation has expired. */
    laterPrice: computed(() => tariffOf(asked()).basePrice),
    /** It costs less than a new question. */
    isReduced: computed(
      () =>
        !myDoctor() && !asked().doctor?.freeAnswer && continuesConversation({ isFollowUp: true }, asked()),
    ),
    write(): void {
      const [answer] = store.question().answers ?? [];
      if (store.profileOf(answer?.doctorId)?.freeAnswer) {
        void flows.open('modal', 'open-free-followup-modal');
      } else if (awaitsClarification(store.question())) {
        void flows.open('modal', 'open-free-clarification-modal', { myDoctor: myDoctor() });
      } else {
        void flows.open('modal', 'open-followup-modal', { free: false, myDoctor: myDoctor() });
      }
    },
    meet(): void {
      void flows.open('modal', 'open-video-meeting-modal-followup', { free: false, myDoctor: myDoctor() });
    },
  };
}
