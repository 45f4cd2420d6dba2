import { inject } from '@angular/core';
import { FlowOutlets } from '@app/services/flow-outlets';
import { ConversationStore } from '../conversation-store';

/** Yields the ways on from the open question, each a state of the question wizard. */
export function followUpFlow() {
  const flows = inject(FlowOutlets);
  const store = inject(ConversationStore);

  /** Of a question that was asked through a practice page: its doctor, at whose prices it goes on. */
  const myDoctor = () => {
    const { type, answers, chosenDoctor } = store.question();
    return type?.isForVirtualPractice ? (answers?.[0]?.doctorId ?? chosenDoctor) : undefined;
  };
  return {
    write(): void {
      const [answer] = store.question().answers ?? [];
      if (store.profileOf(answer?.doctorId)?.freeAnswer) {
        void flows.open('modal', 'open-free-followup-modal');
      } else if (answer?.freeClarificationRequired) {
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
